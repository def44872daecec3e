/*
 * Turns the text of a course into roads, racing lines, pads and other items. The text is first
 * split into checked lines; several passes then read these lines again, because later passes need
 * what earlier ones have built. The lap comes first as road 0: its surfaces, walls and ramps are
 * shaped before its directions are computed, and side roads are fitted to the finished lap. Racing
 * lines follow, then the things on the roads, and at last the lines are bent over boosts. The
 * passes share the lines and one growing result, and mistakes in the text end the work with a
 * TrackError.
 */
#include "pack/TrackCompiler.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <set>
#include <sstream>

namespace sim {

namespace {

// A line of a course's text: its first word, other words, numbers and named values.
struct Line {
  // Counted from 1 for messages; it also seeds the random numbers of scenery.
  int number = 0;
  std::string word;
  std::vector<std::string> words;
  std::vector<float> numbers;
  // Values stay text until they are asked for. If a name occurs twice on a line, the later value
  // replaces the earlier.
  std::map<std::string, std::string> named;

  bool Has(const char* name) const { return std::find(words.begin(), words.end(), name) != words.end(); }
};

// A control point, or a point sampled from the curve. The width goes from the centre to one edge,
// so a road of width 7 is 14 m across.
struct Point {
  V3 pos;
  float width;
};

// Larger numbers would take minutes to build, and no race is that long.
constexpr float kLargestNumber = 20000;
// The upper limit also bounds the work of Sample, which stops one section above it.
constexpr int kMostSections = 4000, kFewestSections = 32;

// What a line may begin with, and the values that it may name.
const std::map<std::string, std::set<std::string>> kWords = {
    {"track", {"width", "verge", "ground"}},
    {"at", {"width"}},
    {"side", {"from", "to", "width", "verge", "ground", "surface"}},
    {"ramp", {"road", "at", "rise", "length", "gap"}},
    {"pad", {"road", "at", "length", "offset", "width"}},
    {"puddle", {"road", "at", "length", "offset", "width"}},
    {"boxes", {"road", "at", "count", "offset"}},
    {"coins", {"road", "from", "to", "every", "offset"}},
    {"check", {"road", "at", "group", "radius", "offset"}},
    {"mover", {"type", "speed", "at", "from", "to", "size"}},
    {"turner", {"type", "speed", "at", "offset", "size"}},
    {"tunnel", {"from", "to"}},
    {"bridge", {"from", "to"}},
    {"narrow", {"from", "to", "width"}},
    {"ground", {"from", "to"}},
    {"twist", {"from", "to", "turn"}},
    {"scenery", {"from", "to", "distance", "spread", "every", "scale"}},
};

// Words that may follow the one for a kind.
const std::set<std::string> kManners = {"left", "right", "facing"};

// The whole text must be a number: "7.5m" stops strtof at the m and is refused. An empty text
// needs its own test, because there the end pointer already stands on the terminator. `where` is
// put before the message.
float NumberOf(const std::string& text, const std::string& where) {
  char* end = nullptr;
  float value = std::strtof(text.c_str(), &end);
  if (text.empty() || *end || !std::isfinite(value))
    throw TrackError(where + "a number is wanted, not \"" + text + "\"");
  if (Abs(value) > kLargestNumber) throw TrackError(where + text + " is too large");
  return value;
}

// Good for one course: Compile moves the result out, so it may run once per object.
class Compiler {
 public:
  Compiler(const std::string& text, std::string file) : file_(std::move(file)) { ReadLines(text); }

  // The order of the passes matters. Ramps and ice change heights and banking, so Shape runs
  // before FinishFrames; Twist turns the finished frames; side roads are measured against the
  // finished lap; OpenWalls wants every road; and Place may name side roads by number.
  CompiledTrack Compile() {
    for (const Line& line : lines_)
      if (line.word == "track") {
        // These values must be known before the first point is read, as points and side roads
        // without their own fall back to them. With several track lines the last one to name a
        // value wins.
        out_.track.name = line.words.empty() ? "" : line.words[0];
        width_ = Get(line, "width", width_), verge_ = Get(line, "verge", verge_);
        ground_ = SurfaceOf(line, Text(line, "ground", "grass"));
      }
    BuildMainRoad();
    // Runs in the order of the text, and each line works on what the earlier ones left. A narrow
    // after a tunnel, for example, moves walls that are already drawn in.
    for (const Line& line : lines_) Shape(line);
    FinishFrames(Main());
    Twist();
    for (const Line& line : lines_)
      if (line.word == "side") BuildSideRoad(line);
    OpenWalls();
    for (Road& road : out_.track.roads) DrawLines(road);
    BuildGrid();
    for (const Line& line : lines_) Place(line);
    // Wants both the lines from DrawLines and the pads from Place, so it comes last.
    LeadOverBoosts();
    return std::move(out_);
  }

 private:
  // ---- reading ----

  std::string At(const Line& line) const { return file_ + ":" + std::to_string(line.number) + ": "; }

  void ReadLines(const std::string& text) {
    std::istringstream all(text);
    int number = 0;
    for (std::string raw; std::getline(all, raw);) {
      ++number;
      // Without a remark find gives npos, and the minimum keeps the whole line. The cut comes
      // before quotation marks are looked at, so a # inside a quoted name begins a remark too.
      raw.resize(std::min(raw.find('#'), raw.size()));
      Line line;
      line.number = number;
      // Blanks, commas and colons separate tokens, but a colon within a token stays part of it.
      // "at 0, 0, 1" gives the word at and the numbers 0, 0 and 1.
      for (size_t i = 0; i < raw.size();) {
        if (std::isspace(static_cast<unsigned char>(raw[i])) || raw[i] == ',' || raw[i] == ':') {
          ++i;
          continue;
        }
        std::string token;
        bool quoted = raw[i] == '"';
        if (quoted) ++i;
        while (i < raw.size() &&
               (quoted ? raw[i] != '"' : !std::isspace(static_cast<unsigned char>(raw[i])) && raw[i] != ','))
          token += raw[i++];
        // The increment also steps over the closing mark. If the line ended first, there was none
        // to step over.
        if (quoted && i++ == raw.size()) throw TrackError(At(line) + "a quotation mark is missing");
        size_t equal = token.find('=');
        // Points are numbers, whatever they look like.
        const bool isPoint = line.word == "at" || (line.word == "side" && token != "left" && token != "right");
        // The order of these tests decides what a token is. Quoted text is neither a number nor a
        // named value, so a course may be called "1999". Elsewhere than in points, a token counts
        // as a number if it begins with a digit or a minus.
        if (line.word.empty())
          line.word = token;
        else if (!quoted && equal != token.npos)
          line.named[token.substr(0, equal)] = token.substr(equal + 1);
        else if (!quoted && (isPoint || std::isdigit(static_cast<unsigned char>(token[0])) || token[0] == '-'))
          line.numbers.push_back(NumberOf(token, At(line)));
        else
          line.words.push_back(token);
      }
      // Blank lines and pure remarks are dropped, but they have been counted, so messages still
      // give the right line.
      if (line.word.empty()) continue;
      auto known = kWords.find(line.word);
      if (known == kWords.end()) throw TrackError(At(line) + "unknown word " + line.word);
      // A misspelt name is an error here, instead of silently leaving the default in force.
      for (auto& [name, value] : line.named)
        if (!known->second.contains(name)) throw TrackError(At(line) + line.word + " has no " + name + "=");
      for (size_t i = 1; i < line.words.size(); ++i)  // the first one says of what kind it is
        if (!kManners.contains(line.words[i])) throw TrackError(At(line) + "unknown word " + line.words[i]);
      lines_.push_back(std::move(line));
    }
  }
  float Get(const Line& line, const char* name, float otherwise) const {
    auto found = line.named.find(name);
    return found == line.named.end() ? otherwise : NumberOf(found->second, At(line));
  }
  // A whole number from 0 to `most`.
  int Whole(const Line& line, const char* name, int otherwise, int most) const {
    // The range is tested before the conversion, and a fraction is cut off: 2.9 becomes 2.
    float value = Get(line, name, static_cast<float>(otherwise));
    if (value < 0 || value > static_cast<float>(most))
      throw TrackError(At(line) + name + "= goes from 0 to " + std::to_string(most));
    return static_cast<int>(value);
  }
  // 0 is the lap, the others are side roads.
  int RoadOf(const Line& line) const { return Whole(line, "road", 0, static_cast<int>(out_.track.roads.size()) - 1); }
  // For values without a sensible default. The 0 passed on is not used, since the name has just
  // been found.
  float Need(const Line& line, const char* name) const {
    if (!line.named.contains(name)) throw TrackError(At(line) + line.word + " wants " + name + "=");
    return Get(line, name, 0);
  }
  std::string Text(const Line& line, const char* name, const char* otherwise) const {
    auto found = line.named.find(name);
    return found == line.named.end() ? otherwise : found->second;
  }
  // Grass and snow give the same surface, so nothing later can tell them apart.
  uint8_t SurfaceOf(const Line& line, const std::string& name) const {
    static const std::pair<const char*, Surface> names[] = {
        {"asphalt", kAsphalt}, {"boost", kBoostPad}, {"grass", kGrass},  {"snow", kGrass},
        {"sand", kSand},       {"ice", kIce},        {"jump", kJumpPad}, {"sky", kAntiGravity}};
    for (auto& [word, surface] : names)
      if (name == word) return surface;
    throw TrackError(At(line) + "unknown surface " + name);
  }

  // ---- roads ----

  Road& Main() { return out_.track.roads[0]; }

  // Makes a smooth curve near the control points, and cuts it into sections of equal length.
  static std::vector<Point> Sample(const std::vector<Point>& control, bool loop) {
    // A uniform cubic B-spline in 64 steps per piece, then walked at equal distances. It passes
    // near its control points and not through them: one that is 6 m high between two at 0 lifts
    // the curve to 4 m, because the weights there are 1/6, 4/6 and 1/6.
    std::vector<Point> fine;
    auto n = static_cast<int>(control.size());
    // A loop wraps around, while an open curve repeats its end points. The repetition pulls the
    // curve to its ends, which would otherwise stop short of the first and last control point.
    auto at = [&](int i) -> const Point& {
      return control[static_cast<size_t>(loop ? (i % n + n) % n : Clamp(i, 0, n - 1))];
    };
    // The additional piece at -1 makes an open curve begin exactly at its first point: there the
    // three points with weight are all the first one.
    for (int i = loop ? 0 : -1; i < n; ++i)
      for (int k = 0; k < 64; ++k) {
        float t = static_cast<float>(k) / 64, s = 1 - t;
        float w[4] = {s * s * s / 6, (3 * t * t * t - 6 * t * t + 4) / 6, (-3 * t * t * t + 3 * t * t + 3 * t + 1) / 6,
                      t * t * t / 6};
        Point p{{}, 0};
        for (int j = 0; j < 4; ++j) p.pos += at(i + j - 1).pos * w[j], p.width += at(i + j - 1).width * w[j];
        fine.push_back(p);
      }
    // Closes the loop, so that the way back to the start counts in the length.
    if (loop) fine.push_back(fine.front());
    float length = 0;
    for (size_t i = 1; i < fine.size(); ++i) length += Length(fine[i].pos - fine[i - 1].pos);
    // Rounds to the nearest count and then stretches the step to fit: 401 m at a spacing of 2 m
    // give 201 sections of about 1.995 m. The cap lies one above the limit, so that a course that
    // is too long still fails the test in BuildMainRoad.
    int count = std::max(8, static_cast<int>(Min(length / kSpacing, kMostSections + 1) + 0.5f));
    std::vector<Point> even;
    float step = length / static_cast<float>(count), since = 0;
    even.push_back(fine.front());
    // An open road gets one point more for its far end; in a loop that point would coincide with
    // the first.
    for (size_t i = 1; i < fine.size() && even.size() < static_cast<size_t>(count) + (loop ? 0 : 1); ++i) {
      float piece = Length(fine[i].pos - fine[i - 1].pos);
      // `since` is the way gone since the last point. With a step of 2, 1.5 gone and a piece of
      // 1.25, the new point lies at t = 0.4 and 0.75 remain. The piece then starts at the new
      // point, so a long one can yield several. Pieces without length are left out, as they would
      // divide by zero.
      while (since + piece >= step && piece > 0) {
        float t = (step - since) / piece;
        Point p{Lerp(fine[i - 1].pos, fine[i].pos, t), Lerp(fine[i - 1].width, fine[i].width, t)};
        even.push_back(p);
        fine[i - 1] = p;
        piece = Length(fine[i].pos - p.pos);
        since = 0;
        if (even.size() >= static_cast<size_t>(count) + (loop ? 0 : 1)) break;
      }
      since += piece;
    }
    return even;
  }

  // The lap has to be the first road added, because Main and road number 0 rely on its place in
  // the list.
  void BuildMainRoad() {
    std::vector<Point> control;
    for (const Line& line : lines_) {
      if (line.word != "at") continue;
      if (line.numbers.size() < 2) throw TrackError(At(line) + "a point wants x, z and its height");
      // The text gives x, z and height, while the vector takes the height second. Without a third
      // number the height is 0.
      control.push_back({{line.numbers[0], line.numbers.size() > 2 ? line.numbers[2] : 0, line.numbers[1]},
                         Get(line, "width", width_)});
    }
    // Each piece of the curve takes four neighbouring points; with fewer, one point would count
    // twice in the same piece.
    if (control.size() < 4) throw TrackError(file_ + ": a course wants four points at least");
    Road road;
    road.loop = true;
    AddSections(road, Sample(control, true), verge_, ground_);
    auto sections = static_cast<int>(road.sections.size());
    if (sections < kFewestSections || sections > kMostSections)
      throw TrackError(file_ + ": a course is " + std::to_string(kFewestSections * 2) + " to " +
                       std::to_string(kMostSections * 2) + " m long");
    out_.track.roads.push_back(std::move(road));
  }

  // The parameter `verge` is a width in metres, but the section's field of that name holds the
  // surface of the strip. Directions are not set here; they wait for FinishFrames.
  static void AddSections(Road& road, const std::vector<Point>& points, float verge, uint8_t ground) {
    for (const Point& point : points) {
      Section section;
      section.pos = point.pos;
      section.edgeLeft = section.edgeRight = point.width;
      section.wallLeft = section.wallRight = point.width + verge;
      section.verge = ground;
      road.sections.push_back(section);
    }
  }

  // Computes directions, banking and bends from the finished points.
  static void FinishFrames(Road& road) {
    constexpr int kLevels = 8;  // sections over which a banked road becomes level
    auto n = static_cast<int>(road.sections.size());
    auto at = [&](int i) -> Section& {
      return road.sections[static_cast<size_t>(road.loop ? (i % n + n) % n : Clamp(i, 0, n - 1))];
    };
    // Raw bends go into a list of their own, because the smoothing below reads neighbours on both
    // sides and must not meet values that are already smoothed.
    std::vector<float> bend(static_cast<size_t>(n));
    // A ramp ends as steep as it is, and not half way down to what lies behind it.
    auto isLip = [&](int i) { return at(i).flags & Section::Gap && !(at(i - 1).flags & Section::Gap); };
    // Normally the direction runs from the section before to the one behind. At a lip it ends on
    // the lip itself, and just after the lip it starts there, so that the slopes of ramp and gap
    // do not mix.
    for (int i = 0; i < n; ++i) at(i).forward = Normal(at(isLip(i) ? i : i + 1).pos - at(isLip(i - 1) ? i : i - 1).pos);
    for (int i = 0; i < n; ++i) {
      // Hills are taken out first, so that only turning to the side counts. The result is the
      // change of direction per metre over six sections.
      V3 before = Flat(at(i - 3).forward, kUp), after = Flat(at(i + 3).forward, kUp);
      bend[static_cast<size_t>(i)] = AngleAround(before, after, kUp) / (6 * kSpacing);
    }
    for (int i = 0; i < n; ++i) {
      float smooth = 0;
      for (int k = -6; k <= 6; ++k)
        smooth += bend[static_cast<size_t>(road.loop ? ((i + k) % n + n) % n : Clamp(i + k, 0, n - 1))] / 13;
      Section& section = at(i);
      section.bend = smooth;
      // The road is banked in bends, and ice is level.
      int ice = 0;
      // Counts ice among 17 sections around this one. One icy section at the far end of the reach
      // leaves 7/8 of the banking and eight leave none, so the road is level just before a long
      // stretch of ice begins.
      for (int k = -kLevels; k <= kLevels; ++k) ice += at(i + k).surface == kIce;
      // The bank grows with the bend up to a limit: a bend of 0.02 gives 0.12, and from about
      // 0.033 on it stays at 0.2.
      float bank = Clamp(smooth * 6, -0.2f, 0.2f) * Max(1 - static_cast<float>(ice) / kLevels, 0);
      V3 level = Normal(Cross(kUp, section.forward), {1, 0, 0});
      section.right = Rotate(level, section.forward, -bank);
      section.up = Normal(Cross(section.forward, section.right));
    }
  }

  // From 0 to 1 at the same speed all the way, but for soft ends.
  static float Evenly(float t) {
    // The speed rises over the first fifth, stays even and falls over the last fifth. At t = 1 the
    // two parts are 0.9 and 0.1, and their difference of 0.8 is divided by 0.8 to give 1. Expects
    // t from 0 to 1.
    constexpr float kSoft = 0.2f;
    auto way = [](float since) { return since < kSoft ? since * since / (2 * kSoft) : since - kSoft / 2; };
    return (way(t) - way(Max(t - 1 + kSoft, 0))) / (1 - kSoft);
  }
  // Turns the road about its own direction, and leaves it so until the next twist turns it on.
  void Twist() {
    // Turns add up over all twist lines, and each keeps its full angle from its end to the finish.
    // A twist of 90 and a later one of -90 leave the road level again.
    std::vector<float> turn(Main().sections.size());
    const Line* last = nullptr;
    for (const Line& line : lines_) {
      if (line.word != "twist") continue;
      last = &line;
      const auto [from, to] = RangeOf(line);
      const float angle = Need(line, "turn") * kDegToRad;
      for (size_t i = 0; i < turn.size(); ++i)
        turn[i] += angle * Evenly(Clamp((static_cast<float>(i) * kSpacing - from) / (to - from), 0.0f, 1.0f));
    }
    for (size_t i = 0; i < turn.size(); ++i) {
      Section& s = Main().sections[i];
      // Whole turns count as none, so the road after a twist of 360 needs no sky. Without any
      // twist line every section leaves here, which is why `last` is set wherever it is used
      // below.
      if (Abs(std::remainder(turn[i], 2 * kPi)) < 0.001f) continue;
      if (s.surface != kAntiGravity)
        throw TrackError(At(*last) + "the road is turned over at " + std::to_string(i * 2) +
                         " m, where karts would fall off: only ground sky holds them");
      // Both vectors turn by the same angle about the direction, which keeps the three at right
      // angles.
      s.right = Rotate(s.right, s.forward, -turn[i]), s.up = Rotate(s.up, s.forward, -turn[i]);
    }
  }
  // Around which bends are measured.
  static V3 AxisOf(const Section& s) { return s.surface == kAntiGravity ? s.up : kUp; }

  // Metres; at least one section lies between them.
  std::pair<float, float> RangeOf(const Line& line) {
    // A range cannot run across the finish. With sections of 2 m, 10 to 11 is refused, since both
    // fall into section 5; callers divide by the difference and rely on this.
    const float from = Need(line, "from"), to = Need(line, "to");
    const auto n = static_cast<int>(Main().sections.size()), first = static_cast<int>(from / kSpacing),
               last = static_cast<int>(to / kSpacing);
    if (first < 0 || last <= first || last >= n)
      throw TrackError(At(line) + "the range does not lie on the course, which is " + std::to_string(n * 2) +
                       " m long");
    return {from, to};
  }
  // Both ends are included, and `call` gets the share of the way, from 0 at the first section to 1
  // at the last.
  template <class F>
  void ForRange(const Line& line, F call) {
    const auto [from, to] = RangeOf(line);
    const int first = static_cast<int>(from / kSpacing), last = static_cast<int>(to / kSpacing);
    for (int i = first; i <= last; ++i)
      call(Main().sections[static_cast<size_t>(i)], static_cast<float>(i - first) / static_cast<float>(last - first));
  }

  // Moves the walls towards the road like a funnel, so that a kart on the verge meets no blunt end.
  void WallIn(const Line& line, uint8_t flag) {
    // The flag may be 0, which moves the walls without marking the sections. ForRange also checks
    // the range before the wider loop below goes beyond it.
    ForRange(line, [&](Section& s, float) { s.flags |= flag, s.verge = kAsphalt; });
    constexpr float kFunnel = 24, kLedge = 0.6f;
    float from = Need(line, "from"), to = Need(line, "to");
    auto n = static_cast<int>(Main().sections.size());
    // Begins and ends 24 m outside the range, so the index may pass the finish and is wrapped.
    // Distances use the index before wrapping and so stay right there. With a wall 3 m beyond the
    // edge, 12 m before the range it has come in to 1.8 m.
    for (int i = static_cast<int>((from - kFunnel) / kSpacing); i <= static_cast<int>((to + kFunnel) / kSpacing); ++i) {
      Section& s = Main().sections[static_cast<size_t>((i % n + n) % n)];
      float at = static_cast<float>(i) * kSpacing, closed = 1 - Clamp(Max(from - at, at - to) / kFunnel, 0.0f, 1.0f);
      s.wallLeft = Lerp(s.wallLeft, s.edgeLeft + kLedge, closed);
      s.wallRight = Lerp(s.wallRight, s.edgeRight + kLedge, closed);
    }
  }

  // Reads lines that change the road itself.
  void Shape(const Line& line) {
    if (line.word == "tunnel") WallIn(line, Section::Tunnel);
    if (line.word == "bridge") WallIn(line, Section::Bridge);
    if (line.word == "narrow") {
      float width = Need(line, "width");
      ForRange(line, [&](Section& s, float t) {
        // The change grows over the first fifth and fades over the last. From 7 to 4, a tenth of
        // the way in, the edge has moved by 1.5 of the 3 m. Walls move along, so the verge keeps
        // its width.
        float part = Min(1, Min(t, 1 - t) * 5), change = (width - s.edgeLeft) * part;
        s.edgeLeft += change, s.edgeRight += change, s.wallLeft += change, s.wallRight += change;
      });
    }
    if (line.word == "ground") {
      uint8_t surface = SurfaceOf(line, line.words.empty() ? "" : line.words[0]);
      const bool isSky = surface == kAntiGravity;
      // Has to come before the loop below: WallIn makes the verge asphalt, and the loop then
      // replaces that with sky.
      if (isSky) WallIn(line, 0);
      ForRange(line, [&](Section& s, float) {
        s.surface = surface;
        if (isSky || surface == kIce) s.verge = surface;  // neither has verges
      });
    }
    // Ramps of side roads wait for BuildSideRoad, as those roads do not exist yet.
    if (line.word == "ramp" && Get(line, "road", 0) == 0) BuildRamp(line, Main());
  }

  void BuildRamp(const Line& line, Road& road) {
    // `at` is the lip: the ramp lies before it and the gap behind it.
    float at = Need(line, "at"), rise = Get(line, "rise", 2.2f), length = Get(line, "length", 12),
          gap = Get(line, "gap", 10);
    if (at < 0 || at >= road.Length() || length < kSpacing || Max(length, gap) > road.Length())
      throw TrackError(At(line) + "a ramp lies on the course, with its length and its gap");
    auto n = static_cast<int>(road.sections.size());
    // With a gap of 0 this ends before the lip, so the division by the gap below is not reached.
    for (int i = static_cast<int>((at - length) / kSpacing); static_cast<float>(i) * kSpacing < at + gap; ++i) {
      Section& s = road.sections[static_cast<size_t>((i % n + n) % n)];
      // The rise is added to the road's own height and grows with the square, so the ramp begins
      // without a kink. With the default values it is 0.55 m high halfway and 2.2 m at the lip.
      const float along = static_cast<float>(i) * kSpacing, t = (along - at + length) / length;
      // What flies over the gap is measured from the line between its ends.
      s.pos.y += along <= at ? rise * t * t : rise * (1 - (along - at) / gap);
      if (along >= at) s.flags |= Section::Gap | Section::NoRespawn;
    }
  }

  // The main road's ground below a section of a side road, and how far the section keeps to it: wholly where the two
  // lie side by side, so that karts change between them without a step.
  std::pair<Track::Ground, float> Beside(const Section& section) const {
    constexpr float kParts = 6;  // metres between the roads until each has its own ground
    // The word struct is needed, because the method Place hides the type of that name.
    const struct Place on = out_.track.Find(section.pos);
    const Track::Ground ground = out_.track.GroundAt(on);
    // The free space between the two walls that face each other, negative where they overlap. At 3
    // m the share is one half. If the nearest road is another side road, the share is 0 and the
    // section keeps its own ground.
    const float between = on.offset < 0 ? -on.offset - ground.wallLeft - section.wallRight
                                        : on.offset - ground.wallRight - section.wallLeft;
    return {ground, on.road == 0 ? Clamp(1 - between / kParts, 0.0f, 1.0f) : 0};
  }

  void BuildSideRoad(const Line& line) {
    float from = Need(line, "from"), to = Need(line, "to"), side = line.Has("left") ? -1.0f : 1.0f,
          width = Get(line, "width", 4);
    // The helper points 8 m inside both ends must stay in order, which a shorter road would not
    // allow.
    if (to <= from + 20) throw TrackError(At(line) + "a side road wants 20 m at least");
    if (from < 0 || to >= Main().Length() || out_.track.roads.size() == kMostRoads)
      throw TrackError(At(line) + "there is no place for this side road");
    const Track& track = out_.track;
    std::vector<Point> control;
    // A short cut leaves the main road, and comes back, along its edge.
    auto beside = [&](float along, float out) {
      // With `out` at 0 the outer edges of both roads meet: an edge at 7 and a width of 4 put the
      // centre at 3. The right edge serves both sides, since both edges of the lap are kept equal.
      Road& main = Main();
      const Section& section = main.sections[static_cast<size_t>(along / kSpacing) % main.sections.size()];
      control.push_back({track.PointAt(0, along, side * (section.edgeRight - width + out)), width});
    };
    // Points are appended in the order of the calls, so the way out comes before the given points
    // and the way back after them.
    beside(from, 0), beside(from + 8, 1.5f);
    if (line.numbers.size() % 3 != 0) throw TrackError(At(line) + "each point wants x, z and its height");
    for (size_t i = 0; i + 2 < line.numbers.size(); i += 3)
      control.push_back({{line.numbers[i], line.numbers[i + 2], line.numbers[i + 1]}, width});
    beside(to - 8, 1.5f), beside(to, 0);
    Road road;
    road.from = from, road.to = to;
    std::vector<Point> points = Sample(control, false);
    if (points.size() < 8 || points.size() > Main().sections.size())
      throw TrackError(At(line) + "a side road is no longer than the course");
    AddSections(road, points, Get(line, "verge", 1),
                line.named.contains("ground") ? SurfaceOf(line, Text(line, "ground", "")) : ground_);
    if (line.named.contains("surface"))
      for (Section& section : road.sections) section.surface = SurfaceOf(line, Text(line, "surface", ""));
    // Heights are fitted before the ramps are added, or this would flatten a ramp near the lap,
    // and before FinishFrames, which takes the slope from them.
    for (Section& section : road.sections) {
      const auto [ground, part] = Beside(section);
      section.pos.y = Lerp(section.pos.y, ground.point.y, part);
    }
    // The road is not in the list yet, so the present size of the list is the number it will get.
    for (const Line& ramp : lines_)
      if (ramp.word == "ramp" && Get(ramp, "road", 0) == static_cast<float>(track.roads.size())) BuildRamp(ramp, road);
    FinishFrames(road);
    // Tilts the road like the lap beside it. The blended vector is made perpendicular to the
    // direction again, since blending alone does not keep that.
    for (Section& section : road.sections) {
      const auto [ground, part] = Beside(section);
      section.right = Normal(Flat(Lerp(section.right, Flat(section.right, ground.up), part), section.forward));
      section.up = Normal(Cross(section.forward, section.right));
    }
    // Added last, so that the searches above could not find this road itself.
    out_.track.roads.push_back(std::move(road));
  }

  // Removes walls where one road meets another.
  void OpenWalls() {
    Track& track = out_.track;
    for (size_t r = 0; r < track.roads.size(); ++r)
      for (size_t s = 0; s < track.roads[r].sections.size(); ++s)
        for (int side : {-1, 1}) {
          Section& section = track.roads[r].sections[s];
          // Left is the negative direction of `right`, here and in offsets.
          V3 wall = section.pos + section.right * (side < 0 ? -section.wallLeft : section.wallRight);
          for (size_t other = 0; other < track.roads.size(); ++other) {
            // Side roads are compared with the lap, but not with each other.
            if (other == r || (r != 0 && other != 0)) continue;
            for (const Section& near : track.roads[other].sections) {
              V3 away = wall - near.pos;
              float across = Dot(away, near.right);
              // The wall must lie well inside the other road and within 2 m of its height. A
              // bridge 5 m above the lap therefore keeps its walls, and so do walls that merely
              // touch.
              if (Abs(Dot(away, near.forward)) <= kSpacing && Abs(Dot(away, near.up)) < 2 &&
                  across > -near.wallLeft + 0.3f && across < near.wallRight - 0.3f) {
                section.flags |= side < 0 ? Section::OpenLeft : Section::OpenRight;
                break;
              }
            }
          }
        }
  }

  // Finds the line with the least bending, like a thin steel band between the edges. The other lines keep more or less
  // of it.
  static void DrawLines(Road& road) {
    auto n = static_cast<int>(road.sections.size());
    auto index = [&](int i) { return static_cast<size_t>(road.loop ? (i % n + n) % n : Clamp(i, 0, n - 1)); };
    auto at = [&](int i) -> Section& { return road.sections[index(i)]; };
    std::vector<float> offset(static_cast<size_t>(n));
    auto point = [&](int i) { return at(i).pos + at(i).right * offset[index(i)]; };
    // Large steps shape the long bends, small ones the details. Some tension keeps the line from wandering on
    // straights.
    constexpr float kTension = 0.02f;
    // Each pass improves the offsets in place, so a section already sees the new value of the one
    // before it. The ends of an open road are left out and keep offset 0.
    for (int reach : {16, 8, 4, 2, 1})
      for (int round = 0; round < 200; ++round)
        for (int i = road.loop ? 0 : 1; i < (road.loop ? n : n - 1); ++i) {
          Section& section = at(i);
          // The weights add up to 0, so evenly spaced points on a straight line give no push. What
          // remains measures how far this point strays from a smooth band through its neighbours.
          V3 bend = point(i - 2 * reach) + point(i + 2 * reach) -
                    (point(i - reach) + point(i + reach)) * (4 + kTension) + point(i) * (6 + 2 * kTension);
          float margin = Min(1.6f, section.edgeLeft * 0.4f);
          float& value = offset[index(i)];
          // 6 is about the point's own weight, so dividing by it would settle this section at
          // once; 1.3 goes a little further, which takes fewer rounds. The margin is at most 0.4
          // of the edge, so the lower limit stays below the upper one.
          value = Clamp(value - Dot(bend, section.right) * 1.3f / 6, -section.edgeLeft + margin,
                        section.edgeRight - margin);
        }
    const float keep[kLines] = {0, 1, 0.7f, 0.85f, 0.5f}, shift[kLines] = {0, 0, 0.12f, -0.14f, 0.2f};
    for (int i = 0; i < n; ++i)
      for (int line = 0; line < kLines; ++line)
        at(i).line[line] = offset[static_cast<size_t>(i)] * keep[line] + at(i).edgeRight * shift[line];
    std::vector<float> bend(static_cast<size_t>(n));
    for (int i = 0; i < n; ++i) {
      const V3 up = AxisOf(at(i)), before = Flat(point(i) - point(i - 3), up),
               after = Flat(point(i + 3) - point(i), up);
      bend[static_cast<size_t>(i)] =
          AngleAround(before, after, up) / Max(Length(point(i + 3) - point(i - 3)) * 0.5f, 1);
    }
    for (int i = 0; i < n; ++i) {
      float smooth = 0;
      for (int k = -2; k <= 2; ++k)
        smooth += bend[static_cast<size_t>(road.loop ? ((i + k) % n + n) % n : Clamp(i + k, 0, n - 1))] / 5;
      at(i).bend = smooth;
    }
  }

  // Racing lines that pass near a boost lead over it, as players do. Where two lie so close together that nobody can
  // take both, it is the later one.
  void LeadOverBoosts() {
    constexpr float kNear = 5;       // metres from the line to the pad
    constexpr float kInside = 0.7f;  // metres from the pad's edge to the line over it
    constexpr int kSwing = 18;       // sections on the way to the pad, and back; with fewer it looks like a swerve
    for (const Pad& pad : out_.track.pads) {
      if (pad.surface != kBoostPad && pad.surface != kJumpPad) continue;
      Road& road = out_.track.roads[pad.road];
      const int count = static_cast<int>(road.sections.size()), from = static_cast<int>(pad.from / kSpacing),
                to = static_cast<int>(pad.to / kSpacing);
      auto at = [&](int i) -> Section& { return road.sections[static_cast<size_t>((i % count + count) % count)]; };
      // A pad 4 m wide gives a reach of 1.3. A line passing 3 m from its middle moves by 1.7, and
      // one already within the reach stays. On very narrow pads the line goes to the middle.
      const float middle = (pad.left + pad.right) / 2, reach = Max((pad.right - pad.left) / 2 - kInside, 0);
      for (int line = 1; line < kLines; ++line) {
        const float passes = at(from).line[line], detour = Clamp(passes, middle - reach, middle + reach) - passes;
        if (Abs(detour) > kNear) continue;
        for (int i = from - kSwing; i <= to + kSwing; ++i) {
          // An open road has nothing beyond its ends, and wrapping would bend the line at the
          // other end.
          if (!road.loop && (i < 0 || i >= count)) continue;
          Section& section = at(i);
          const float away = static_cast<float>(std::max({from - i, i - to, 0})) / kSwing,
                      edge = section.edgeRight - Min(1, section.edgeRight * 0.3f);  // no line comes nearer to it
          // The whole detour applies along the pad, half of it nine sections away and none after
          // 18, with soft ends. It is added to the line as earlier pads left it.
          section.line[line] = Clamp(section.line[line] + detour * (1 - away * away * (3 - 2 * away)), -edge, edge);
        }
      }
    }
  }

  // ---- things on the course ----

  void BuildGrid() {
    // Slots alternate left and right, from 7 m before the finish back to 38.5 m. Even the shortest
    // course allowed has room for them.
    for (int i = 0; i < 8; ++i) {
      float along = Main().Length() - 7 - static_cast<float>(i) * 4.5f, offset = i % 2 ? 2.4f : -2.4f;
      Pose slot;
      slot.pos = out_.track.PointAt(0, along, offset);
      const Section& section = Main().sections[static_cast<size_t>(along / kSpacing)];
      slot.rot = LookAlong(section.forward, section.up);
      out_.track.grid.push_back(slot);
    }
  }

  void Place(const Line& line) {
    Track& track = out_.track;
    float length = Main().Length();
    auto check = [&](float at) {
      if (at < 0 || at >= length)
        throw TrackError(At(line) + "the course is " + std::to_string(static_cast<int>(length)) + " m long");
      return at;
    };
    const int road = RoadOf(line);
    if (line.word == "pad" || line.word == "puddle") {
      const bool isPuddle = line.word == "puddle";
      const uint8_t surface =
          isPuddle ? uint8_t{kPuddle} : SurfaceOf(line, line.words.empty() ? "boost" : line.words[0]);
      // Here width is the whole width of the pad, unlike that of a road, which is measured from
      // the centre.
      float at = check(Need(line, "at")), offset = Get(line, "offset", 0), half = Get(line, "width", 4) / 2;
      std::vector<Pad>& list = isPuddle ? out_.puddles : track.pads;
      // Puddles go into their own list, so the dry track does not contain them.
      list.push_back(
          {static_cast<uint8_t>(road), surface, at, at + Get(line, "length", 7), offset - half, offset + half});
    } else if (line.word == "boxes") {
      // Several boxes spread over three quarters of the road: five with an edge of 7 lie at -5.25,
      // -2.625, 0, 2.625 and 5.25. The offset counts for a single box, where the spread would
      // divide by zero.
      auto count = static_cast<float>(Whole(line, "count", 5, static_cast<int>(MAX_TOOLBOX_NUM)));
      float at = check(Need(line, "at")), half = Main().sections[static_cast<size_t>(at / kSpacing)].edgeRight * 0.75f;
      for (int i = 0; i < static_cast<int>(count); ++i)
        track.boxes.push_back(track.PointAt(
            road, at, count > 1 ? -half + 2 * half * static_cast<float>(i) / (count - 1) : Get(line, "offset", 0), 1));
    } else if (line.word == "coins") {
      // The end is included, so 260 to 300 every 5 gives nine coins. The smallest step of 1 keeps
      // a step of 0 from looping without end.
      for (float at = check(Need(line, "from")), to = check(Need(line, "to")); at <= to;
           at += Max(Get(line, "every", 5), 1))
        track.coins.push_back(track.PointAt(road, at, Get(line, "offset", 0), 0.8f));
    } else if (line.word == "check") {
      track.checkpoints.push_back({track.PointAt(road, check(Need(line, "at")), Get(line, "offset", 0), 1),
                                   static_cast<uint8_t>(Whole(line, "group", 1, 255)), Get(line, "radius", 6)});
    } else if (line.word == "mover" || line.word == "turner") {
      Mover mover;
      // The id is the mover's index in the list, so it is taken before the mover is added.
      mover.id = static_cast<int16_t>(track.movers.size());
      mover.type = static_cast<int16_t>(Whole(line, "type", 0, 100));
      mover.turns = line.word == "turner";
      mover.speed = Get(line, "speed", mover.turns ? 60 : 5);
      float size = Get(line, "size", 1), at = check(Need(line, "at"));
      mover.box = {size, size, size};
      const Section& section = Main().sections[static_cast<size_t>(at / kSpacing)];
      Q4 rot = LookAlong(section.forward, section.up);
      // A turner stays in one pose. For a mover, from and to are offsets across the road, not
      // metres along it as in other lines.
      if (mover.turns)
        mover.path = {{track.PointAt(0, at, Get(line, "offset", 0), size), rot}};
      else
        mover.path = {{track.PointAt(0, at, Need(line, "from"), size), rot},
                      {track.PointAt(0, at, Need(line, "to"), size), rot}};
      track.movers.push_back(mover);
    } else if (line.word == "scenery") {
      AddScenery(line);
    }
    // Tested after each line, so that the message names the line which went over the limit.
    if (track.boxes.size() > MAX_TOOLBOX_NUM || track.coins.size() > MAX_COIN_NUM ||
        track.checkpoints.size() > MAX_CHECKPOINT_NUM || track.movers.size() > MAX_DYNAMICOBJECT_NUM)
      throw TrackError(At(line) + "too many of them");
  }

  void AddScenery(const Line& line) {
    if (line.words.empty()) throw TrackError(At(line) + "scenery of what kind?");
    // The same text gives the same scenery on each run, but moving the line up or down scatters it
    // anew.
    Pcg chance{static_cast<uint64_t>(line.number) * 7919 + 1};
    float distance = Get(line, "distance", 3), every = Max(Get(line, "every", 15), 1), scale = Get(line, "scale", 1),
          spread = Get(line, "spread", 3);
    // The end may reach into a second lap, so that a row of scenery can cross the finish; the
    // section index is wrapped for this.
    float from = Get(line, "from", 0), to = Get(line, "to", Main().Length());
    if (from < 0 || to > 2 * Main().Length()) throw TrackError(At(line) + "the scenery stands beside no course");
    for (float at = from; at < to; at += every)
      for (int side : {-1, 1}) {
        if ((side < 0 && line.Has("right")) || (side > 0 && line.Has("left"))) continue;
        const Section& section = Main().sections[static_cast<size_t>(at / kSpacing) % Main().sections.size()];
        if (section.surface == kAntiGravity) continue;  // in the air
        // Measured from the wall, so things move outwards where the road is wider. A wall at 10 m
        // with the default values puts them between 13 and 16 m from the centre.
        float offset = static_cast<float>(side) *
                       ((side < 0 ? section.wallLeft : section.wallRight) + distance + chance.Unit() * spread);
        V3 pos = out_.track.PointAt(0, at + chance.Between(-0.3f, 0.3f) * every, offset);
        // Skips things that would stand on a road, or in the air beside a gap.
        struct ::sim::Place on = out_.track.Find(pos);
        Track::Ground ground = out_.track.GroundAt(on);
        if (ground.flags & Section::Gap) continue;
        // Looks at the nearest road, which may be another than the one it was set beside. The
        // factor of 0.8 leaves room, so that rounding or a slight bend does not discard things at
        // the least distance from their own wall.
        if (on.offset > -ground.wallLeft - distance * 0.8f && on.offset < ground.wallRight + distance * 0.8f) continue;
        bool facing = line.Has("facing");
        // Things that face the road are turned a quarter from its direction and keep their exact
        // scale. Values in braces are evaluated from left to right, so the random numbers are
        // drawn in a fixed order.
        out_.scenery.push_back(
            {line.words[0], pos,
             facing ? Atan2(section.forward.x, section.forward.z) * kRadToDeg + (side > 0 ? -90.0f : 90.0f)
                    : chance.Unit() * 360,
             scale * (facing ? 1 : chance.Between(0.8f, 1.25f))});
      }
  }

  std::string file_;
  std::vector<Line> lines_;
  // Adding a road may move the others in memory, so references to roads and sections must not be
  // kept across it.
  CompiledTrack out_;
  // Used when the track line does not name them; the width is again from centre to edge.
  float width_ = 7, verge_ = 3;
  uint8_t ground_ = kGrass;
};

}  // namespace

// Works on a copy, so the dry track stays as it is. Puddles come after the ordinary pads.
Track CompiledTrack::InTheRain() const {
  Track wet = track;
  wet.pads.insert(wet.pads.end(), puddles.begin(), puddles.end());
  return wet;
}

// The file name serves the messages alone; no file is opened here.
CompiledTrack CompileTrack(const std::string& text, const std::string& fileName) {
  return Compiler(text, fileName).Compile();
}

}  // namespace sim
