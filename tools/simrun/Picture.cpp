/*
 * Paints a track as a map seen from above and saves it as a PNG. The constructor fixes scale,
 * corner and size first, because every shape is converted from metres with them, then paints roads
 * and marks; callers may add lines and spots before saving. World x becomes the column and z the
 * row, while height only decides which pieces of road are painted later. Later paint covers
 * earlier paint, and everything ends in Blend, which drops pixels outside the picture, so shapes
 * may reach over the border.
 */
#include "simrun/Picture.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "engine/Files.h"
#include "engine/Texture.h"

using sim::V3;

namespace {

constexpr float kLongSide = 2000;  // pixels
constexpr float kMargin = 25;      // metres around the roads
constexpr uint32_t kLand = 0xff5a8f4a, kInk = 0xff101010, kWall = 0xff2050c0, kHole = 0xff303030, kTunnel = 0xff55483f;

// One for each surface, in their order.
constexpr uint32_t kSurfaceColors[sim::kSurfaces] = {0xff807870, 0xff20c0ff, 0xff60a850, 0xff8fc5d9,
                                                     0xfff5ebd8, 0xffe070c0, 0xffd0a0ff, 0xffe0b080};

// Three by five dots for each digit, rows from the top.
constexpr uint16_t kDigits[] = {0b111101101101111, 0b010110010010111, 0b111001111100111, 0b111001111001111,
                                0b101101111001001, 0b111100111001111, 0b111100111101111, 0b111001001001001,
                                0b111101111101111, 0b111101111001111};

}  // namespace

Picture::Picture(const sim::Track& track) {
  // Starts from a real point, not from zero, so that a track far from the origin does not stretch
  // the picture. The track needs at least one road with a section.
  V3 low = track.roads[0].sections[0].pos, high = low;
  for (const sim::Road& road : track.roads)
    for (const sim::Section& section : road.sections) {
      low = {std::min(low.x, section.pos.x), 0, std::min(low.z, section.pos.z)};
      high = {std::max(high.x, section.pos.x), 0, std::max(high.z, section.pos.z)};
    }
  corner_ = low - V3{kMargin, 0, kMargin};
  V3 size = high + V3{kMargin, 0, kMargin} - corner_;
  // One scale for both directions keeps shapes true: 500 by 300 metres, margin included, give 4
  // pixels a metre and 2000 by 1200 pixels.
  scale_ = kLongSide / std::max(size.x, size.z);
  width_ = static_cast<int>(size.x * scale_);
  height_ = static_cast<int>(size.z * scale_);
  pixels_.assign(static_cast<size_t>(width_) * static_cast<size_t>(height_), kLand);
  DrawRoads(track);
  DrawMarks(track);
}

// Draws low parts first, so that bridges are on top.
void Picture::DrawRoads(const sim::Track& track) {
  struct Piece {
    const sim::Section *near, *far;
  };
  std::vector<Piece> pieces;
  // Counts down, so that the pieces of road 0 come last and cover those of side roads where the
  // sort makes no difference between them.
  for (size_t r = track.roads.size(); r-- > 0;) {
    const sim::Road& road = track.roads[r];
    for (int s = 0; s < static_cast<int>(road.sections.size()); ++s)
      if (road.Next(s) != s)
        pieces.push_back({&road.sections[static_cast<size_t>(s)], &road.sections[static_cast<size_t>(road.Next(s))]});
  }
  std::stable_sort(pieces.begin(), pieces.end(),
                   [](const Piece& a, const Piece& b) { return a.near->pos.y + 2 < b.near->pos.y; });
  for (auto [near, far] : pieces) {
    // Fills the strip between two sections. Offsets run along each section's right vector, so
    // those to the left are negative. The two triangles share the diagonal from near right to far
    // left.
    auto band = [near = near, far = far, this](float nearLeft, float nearRight, float farLeft, float farRight,
                                               uint32_t color) {
      V3 a = near->pos + near->right * nearLeft, b = near->pos + near->right * nearRight,
         c = far->pos + far->right * farLeft, d = far->pos + far->right * farRight;
      Triangle(a, b, c, color);
      Triangle(b, c, d, color);
    };
    bool hole = near->flags & sim::Section::Gap;
    // The verge is painted from wall to wall and the road over its middle. A gap gets only the
    // dark band, without a road on it.
    band(-near->wallLeft, near->wallRight, -far->wallLeft, far->wallRight, hole ? kHole : kSurfaceColors[near->verge]);
    if (!hole)
      band(-near->edgeLeft, near->edgeRight, -far->edgeLeft, far->edgeRight,
           near->flags & sim::Section::Tunnel ? kTunnel : kSurfaceColors[near->surface]);
    if (!(near->flags & sim::Section::OpenLeft))
      Line(near->pos - near->right * near->wallLeft, far->pos - far->right * far->wallLeft, 0.3f, kWall);
    if (!(near->flags & sim::Section::OpenRight))
      Line(near->pos + near->right * near->wallRight, far->pos + far->right * far->wallRight, 0.3f, kWall);
  }
}

void Picture::DrawMarks(const sim::Track& track) {
  for (const sim::Pad& pad : track.pads) {
    // A pad from -3 to 1 becomes one straight line at -1 that is 4 metres wide.
    float middle = (pad.left + pad.right) / 2;
    Line(track.PointAt(pad.road, pad.from, middle), track.PointAt(pad.road, pad.to, middle), pad.right - pad.left,
         kSurfaceColors[pad.surface]);
  }
  for (V3 box : track.boxes) Spot(box, 0.8f, 0xffff60c0);
  for (V3 coin : track.coins) Spot(coin, 0.5f, 0xff20e0ff);
  for (const sim::Pose& slot : track.grid) Spot(slot.pos, 0.8f, 0xffffffff);
  // Only the start of a mover's path is marked.
  for (const sim::Mover& mover : track.movers) Spot(mover.path[0].pos, mover.box.x, 0xff4040ff);
  // Marks road 0 every 50 metres, with a thicker bar at the start. The bars are partly
  // transparent, so the surface shows through, and the numbers stand 17 metres to the side.
  for (int along = 0; along < static_cast<int>(track.LapLength()); along += 50) {
    auto at = static_cast<float>(along);
    Line(track.PointAt(0, at, -6), track.PointAt(0, at, 6), along == 0 ? 1.2f : 0.2f, 0x90ffffff);
    Number(track.PointAt(0, at, 17), along, kInk);
  }
}

void Picture::Blend(int x, int y, uint32_t color) {
  // The shapes do not clip themselves; this check is what keeps them inside the pixel array.
  if (x < 0 || y < 0 || x >= width_ || y >= height_) return;
  uint32_t& pixel = pixels_[static_cast<size_t>(y) * static_cast<size_t>(width_) + static_cast<size_t>(x)];
  // Mixes each channel by the alpha of the new colour and leaves the pixel opaque. White with
  // alpha 144 over a channel of 16 gives (255 * 144 + 16 * 111) / 255 = 150.
  uint32_t alpha = color >> 24, mixed = 0xff000000;
  for (int shift = 0; shift < 24; shift += 8)
    mixed |= (((color >> shift & 255) * alpha + (pixel >> shift & 255) * (255 - alpha)) / 255) << shift;
  pixel = mixed;
}

void Picture::Triangle(V3 a, V3 b, V3 c, uint32_t color) {
  // The sign tells on which side of the line the point lies. A point inside has the same sign for
  // all three edges; both signs are accepted, so callers may give the corners in either direction.
  auto side = [](V3 from, V3 to, float x, float z) {
    return (to.x - from.x) * (z - from.z) - (to.z - from.z) * (x - from.x);
  };
  auto pixel = [this](float metres, float corner) { return static_cast<int>((metres - corner) * scale_); };
  int x1 = pixel(std::max({a.x, b.x, c.x}), corner_.x) + 1, y1 = pixel(std::max({a.z, b.z, c.z}), corner_.z) + 1;
  for (int y = pixel(std::min({a.z, b.z, c.z}), corner_.z); y <= y1; ++y)
    for (int x = pixel(std::min({a.x, b.x, c.x}), corner_.x); x <= x1; ++x) {
      // Tests the centre of the pixel, converted back to metres.
      float px = (static_cast<float>(x) + 0.5f) / scale_ + corner_.x,
            pz = (static_cast<float>(y) + 0.5f) / scale_ + corner_.z;
      float ab = side(a, b, px, pz), bc = side(b, c, px, pz), ca = side(c, a, px, pz);
      if ((ab >= 0 && bc >= 0 && ca >= 0) || (ab <= 0 && bc <= 0 && ca <= 0)) Blend(x, y, color);
    }
}

void Picture::Line(V3 from, V3 to, float width, uint32_t color) {
  from.y = to.y = 0;
  float length = sim::Length(to - from);
  // Without a length there is no direction, and the division below would fail. A kart that stands
  // still thus leaves no line.
  if (length <= 0) return;
  // A vector across the line, half as long as its width. Lines are at least 1.3 pixels wide, so
  // that thin ones do not slip between pixel centres: at 4 pixels a metre, a wall of 0.3 metres is
  // drawn 0.325 wide.
  V3 side = V3{to.z - from.z, 0, from.x - to.x} * (std::max(width, 1.3f / scale_) / 2 / length);
  Triangle(from - side, from + side, to + side, color);
  Triangle(from - side, to + side, to - side, color);
}

void Picture::Spot(V3 at, float radius, uint32_t color) {
  // The centre is rounded to a whole pixel, which is painted even when the radius is smaller than
  // a pixel.
  int reach = static_cast<int>(radius * scale_) + 1, cx = static_cast<int>((at.x - corner_.x) * scale_),
      cy = static_cast<int>((at.z - corner_.z) * scale_);
  for (int y = -reach; y <= reach; ++y)
    for (int x = -reach; x <= reach; ++x)
      if (static_cast<float>(x * x + y * y) <= radius * radius * scale_ * scale_) Blend(cx + x, cy + y, color);
}

void Picture::Number(V3 at, int number, uint32_t color) {
  constexpr int kDot = 3;
  std::string digits = std::to_string(number);
  // A digit takes four dots with its gap, so half the text is two dots for each digit: 150 starts
  // 18 pixels left of the point. The number must not be negative, as there is no pattern for a
  // minus sign.
  int left = static_cast<int>((at.x - corner_.x) * scale_) - static_cast<int>(digits.size()) * 2 * kDot;
  int top = static_cast<int>((at.z - corner_.z) * scale_) + 2 * kDot;
  for (size_t i = 0; i < digits.size(); ++i)
    for (int dot = 0; dot < 15 * kDot * kDot; ++dot) {
      // Counts through all 135 pixels of a digit, nine for each dot: 31 is dot 3, column 1, row 1.
      // The first dot is the highest of the 15 bits.
      int bit = dot / (kDot * kDot), x = dot % kDot, y = dot / kDot % kDot;
      if (kDigits[digits[i] - '0'] >> (14 - bit) & 1)
        Blend(left + (static_cast<int>(i) * 4 + bit % 3) * kDot + x, top - bit / 3 * kDot + y, color);
    }
}

void Picture::Save(const char* path) const {
  if (!engine::files::Write(path, engine::EncodePng(width_, height_, pixels_)))
    throw std::runtime_error("the picture is not saved");
}
