/*
 * Turns wall profiles and posts into coloured quads, which all pass through one function that
 * winds them to face a given direction.
 */
#include "CourseFaces.h"

#include <utility>

using namespace engine;

namespace pack {

Vector3 Face::Normal() const {
  // Each product is as long as twice its triangle's area, so the larger half counts more, and
  // equal last corners add zero.
  return (Cross(corners[1] - corners[0], corners[2] - corners[0]) +
          Cross(corners[2] - corners[0], corners[3] - corners[0]))
      .Normalized();
}

Face& CourseFaces::Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 towards, Ink ink) {
  Face face{{a, b, c, d}, ink};
  if (Dot(face.Normal(), towards) < 0) std::swap(face.corners[1], face.corners[3]);
  // The reference holds only until the next face is added, as the vector may move.
  return all.emplace_back(face);
}

void CourseFaces::Run(const Piece& piece, int side, std::initializer_list<Corner> corners, Ink ink) {
  const Vector3 outwards = Of(piece.a->right) * static_cast<float>(side), up = Of(piece.a->up);
  for (const Corner* from = corners.begin(); from + 1 < corners.end(); ++from) {
    const Corner& to = from[1];
    auto at = [&](const Section* s, const Corner& corner) { return AtWall(*s, side, corner.out, corner.up); };
    // This is the step turned by a quarter: from (0, 0) to (0, 1) faces inwards, on to (0.3, 1)
    // faces up.
    Quad(at(piece.a, *from), at(piece.b, *from), at(piece.b, to), at(piece.a, to),
         up * (to.out - from->out) - outwards * (to.up - from->up), ink);
  }
}

void CourseFaces::Post(Vector3 foot, Vector3 along, float wide, float high, Ink ink, bool hasTop) {
  Vector3 front = along.Normalized() * (wide / 2), across = Cross(kUp, front), up = kUp * high;
  // With `along` level, `out` and `beside` are both half the width, so the sides close to a square
  // around `foot`.
  for (Vector3 out : {front, across, front * -1.0f, across * -1.0f}) {
    Vector3 beside = Cross(kUp, out);
    Quad(foot + out - beside, foot + out - beside + up, foot + out + beside + up, foot + out + beside, out, ink);
  }
  if (!hasTop) return;
  Quad(foot + up + front - across, foot + up + front + across, foot + up - front + across, foot + up - front - across,
       kUp, ink);
}

}  // namespace pack
