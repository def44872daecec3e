/*
 * Turns the text description of a track into a TrackText, one statement a line. ParseTrackText
 * cuts out the lines and their first words, ReadStatement finds that word in a table, and the
 * function found there adds a record and has ReadValues fill it from pairs of name and number.
 * Whatever is wrong with a statement is thrown as std::invalid_argument, and ParseTrackText alone
 * catches it and puts the line number in front. The words are views into the caller's text, so
 * nothing is copied on the way down.
 */
#include "simulation/TrackText.h"

#include <charconv>
#include <cmath>
#include <initializer_list>
#include <stdexcept>
#include <utility>
#include <variant>

namespace sim {
namespace {

// Where a named number of a statement goes.
struct Slot {
  // The pointer leads into a record that may sit in a vector, so a slot is good only until that
  // vector grows. The optional kind lets a value that was left out differ from a written 0.
  std::string_view name;
  std::variant<float*, std::optional<float>*> target;
};

// Cuts the first word off `line` and leaves the rest: " x 5" gives "x" and leaves " 5". An empty
// result means that nothing but blanks was left. The carriage return counts as a blank, so lines
// that end in "\r\n" read the same.
std::string_view NextWord(std::string_view& line) {
  size_t begin = line.find_first_not_of(" \t\r");
  if (begin == std::string_view::npos) return line = {};
  line.remove_prefix(begin);
  std::string_view word = line.substr(0, line.find_first_of(" \t\r"));
  line.remove_prefix(word.size());
  return word;
}

float ReadNumber(std::string_view name, std::string_view word) {
  float number = 0;
  auto [end, status] = std::from_chars(word.data(), word.data() + word.size(), number);
  // The number has to fill the whole word, so "5m" is refused. from_chars also accepts "inf" and
  // "nan", which the last test keeps out. A missing number arrives as an empty word and fails here
  // too.
  if (status != std::errc() || end != word.data() + word.size() || !std::isfinite(number))
    throw std::invalid_argument("'" + std::string(name) + "' needs a number, not '" + std::string(word) + "'");
  return number;
}

void ReadValues(std::string_view line, std::initializer_list<Slot> slots) {
  // Pairs may come in any order, and a name given twice keeps its last number. Names that are left
  // out keep whatever the record held before.
  for (std::string_view name = NextWord(line); !name.empty(); name = NextWord(line)) {
    const Slot* slot = nullptr;
    for (const Slot& candidate : slots)
      if (candidate.name == name) slot = &candidate;
    if (!slot) throw std::invalid_argument("unknown value '" + std::string(name) + "'");
    float number = ReadNumber(name, NextWord(line));
    std::visit([&](auto* target) { *target = number; }, slot->target);
  }
}

using Statement = void (*)(TrackText& track, std::string_view line);

// A new statement needs only an entry here. The lambdas capture nothing, which is what lets them
// become plain function pointers.
const std::pair<std::string_view, Statement> kStatements[] = {
    {"name", [](TrackText& track, std::string_view line) { track.name = NextWord(line); }},
    {"road",
     [](TrackText& track, std::string_view line) {
       // There is one road record for the whole track, so a second "road" line changes just the
       // values it names.
       auto& s = track.road;
       ReadValues(line, {{"width", &s.width}, {"verge", &s.verge}, {"material", &s.material}, {"ground", &s.ground}});
     }},
    {"start",
     [](TrackText& track, std::string_view line) {
       auto& s = track;
       ReadValues(line, {{"x", &s.startX}, {"z", &s.startZ}});
     }},
    {"corner",
     [](TrackText& track, std::string_view line) {
       // Each line appends a record, so the corners keep the order of the text.
       auto& s = track.corners.emplace_back();
       ReadValues(line, {{"x", &s.x}, {"z", &s.z}, {"radius", &s.radius}, {"height", &s.height}});
     }},
    {"stretch",
     [](TrackText& track, std::string_view line) {
       // Yes-or-no values are numbers like the rest: "tunnel 1" is read, while a bare "tunnel" at
       // the end of a line is refused for want of a number.
       auto& s = track.stretches.emplace_back();
       ReadValues(line, {{"from", &s.from},
                         {"to", &s.to},
                         {"width", &s.width},
                         {"leftverge", &s.leftverge},
                         {"rightverge", &s.rightverge},
                         {"bank", &s.bank},
                         {"material", &s.material},
                         {"leftground", &s.leftground},
                         {"rightground", &s.rightground},
                         {"drift", &s.drift},
                         {"tunnel", &s.tunnel},
                         {"antigravity", &s.antigravity},
                         {"collapses", &s.collapses},
                         {"hole", &s.hole},
                         {"leftopen", &s.leftopen},
                         {"rightopen", &s.rightopen}});
     }},
    {"ramp",
     [](TrackText& track, std::string_view line) {
       auto& s = track.ramps.emplace_back();
       ReadValues(line, {{"at", &s.at}, {"length", &s.length}, {"height", &s.height}, {"pad", &s.pad}});
     }},
    {"boost",
     [](TrackText& track, std::string_view line) {
       auto& s = track.boosts.emplace_back();
       ReadValues(
           line,
           {{"at", &s.at}, {"lane", &s.lane}, {"lanes", &s.lanes}, {"length", &s.length}, {"material", &s.material}});
     }},
    {"boxes",
     [](TrackText& track, std::string_view line) {
       auto& s = track.boxes.emplace_back();
       ReadValues(line, {{"at", &s.at}, {"count", &s.count}, {"across", &s.across}, {"gap", &s.gap}});
     }},
    {"coins",
     [](TrackText& track, std::string_view line) {
       auto& s = track.coins.emplace_back();
       ReadValues(
           line,
           {{"from", &s.from}, {"to", &s.to}, {"count", &s.count}, {"across", &s.across}, {"toacross", &s.toacross}});
     }},
    {"checkpoint",
     [](TrackText& track, std::string_view line) {
       auto& s = track.checkpoints.emplace_back();
       ReadValues(line, {{"at", &s.at}, {"across", &s.across}, {"group", &s.group}, {"radius", &s.radius}});
     }},
    {"shortcut",
     [](TrackText& track, std::string_view line) {
       auto& s = track.shortCuts.emplace_back();
       ReadValues(
           line, {{"from", &s.from}, {"to", &s.to}, {"side", &s.side}, {"width", &s.width}, {"material", &s.material}});
     }},
    {"mover",
     [](TrackText& track, std::string_view line) {
       auto& s = track.movers.emplace_back();
       ReadValues(line, {{"type", &s.type},
                         {"from", &s.from},
                         {"to", &s.to},
                         {"across", &s.across},
                         {"toacross", &s.toacross},
                         {"speed", &s.speed},
                         {"count", &s.count},
                         {"way", &s.way},
                         {"width", &s.width},
                         {"height", &s.height},
                         {"length", &s.length}});
     }},
    {"turner",
     [](TrackText& track, std::string_view line) {
       auto& s = track.turners.emplace_back();
       ReadValues(line, {{"type", &s.type},
                         {"at", &s.at},
                         {"across", &s.across},
                         {"speed", &s.speed},
                         {"width", &s.width},
                         {"height", &s.height},
                         {"length", &s.length}});
     }},
    {"teleport",
     [](TrackText& track, std::string_view line) {
       auto& s = track.teleports.emplace_back();
       ReadValues(line, {{"at", &s.at}, {"across", &s.across}, {"radius", &s.radius}, {"to", &s.to}});
     }},
    {"via",
     [](TrackText& track, std::string_view line) {
       // A via joins the latest shortcut, even when other statements stand between them. The test
       // must come first, as back() of an empty vector is undefined.
       if (track.shortCuts.empty()) throw std::invalid_argument("'via' belongs below a 'shortcut'");
       auto& s = track.shortCuts.back().vias.emplace_back();
       ReadValues(line, {{"x", &s.x}, {"z", &s.z}, {"height", &s.height}});
     }},
    {"scenery",
     [](TrackText& track, std::string_view line) {
       auto& s = track.scenery.emplace_back();
       // The kind is a bare word and has to be taken before the pairs. In "scenery from 0 to 90"
       // the word "from" would become the kind, and "0" would then be refused as an unknown value.
       s.kind = NextWord(line);
       ReadValues(line, {{"from", &s.from},
                         {"to", &s.to},
                         {"every", &s.every},
                         {"side", &s.side},
                         {"distance", &s.distance},
                         {"scale", &s.scale},
                         {"turn", &s.turn}});
     }},
};

void ReadStatement(std::string_view word, std::string_view line, TrackText& track) {
  for (const auto& [name, read] : kStatements)
    if (name == word) return read(track, line);
  throw std::invalid_argument("unknown statement '" + std::string(word) + "'");
}

}  // namespace

std::optional<TrackText> ParseTrackText(std::string_view text, std::string& error) {
  TrackText track;
  for (int number = 1; !text.empty(); ++number) {
    std::string_view line = text.substr(0, text.find('\n'));
    // Removes the line and its line break. The last line may have no break, and the minimum then
    // keeps the cut within the text: for "b" it takes 1, not 2.
    text.remove_prefix(std::min(text.size(), line.size() + 1));
    line = line.substr(0, line.find('#'));
    std::string_view word = NextWord(line);
    // Blank lines and pure remarks are skipped but still counted, so that the number in a message
    // matches the line in an editor.
    if (word.empty()) continue;
    try {
      ReadStatement(word, line, track);
    } catch (const std::invalid_argument& reason) {
      // The track read so far is dropped with its half-filled record. `error` is written only on
      // failure, so a success leaves its old text in place.
      error = "line " + std::to_string(number) + ": " + reason.what();
      return std::nullopt;
    }
  }
  // Fewer than three corners enclose no area.
  if (track.corners.size() < 3) {
    error = "a track needs at least three corners";
    return std::nullopt;
  }
  return track;
}

}  // namespace sim
