// The pattern functions of scripts' texts, by the rules of Lua 5.1. Lua's own can run for hours on a short pattern,
// where no hook reaches them, and a long one overflows the program's stack. These obey the time limit.
//
// Errors jump out of these functions, so none of them holds anything that needs a destructor.
#include <algorithm>
#include <cctype>
#include <cstring>

#include "scripting/ScriptCore.h"

namespace scripting {

namespace {

// Both are negative, so no real length can be taken for them: kOpen while the ')' has not been
// reached, kPosition for "()".
constexpr ptrdiff_t kOpen = -1, kPosition = -2;  // lengths of captures that have none
// Bounds how many calls of Match are inside one another, and so the use of the program's stack.
// The depth grows with the pattern, not with the text, as repeated items try their positions in
// loops.
constexpr int kMostNested = 200;

// The state of one search. Its pointers lead into Lua strings, which the callers keep on the Lua
// stack or in upvalues meanwhile. Entries of `capture` from index `captures` on have no meaning.
struct Matcher {
  lua_State* lua;
  const char *begin, *end;  // of the text
  const char* patternEnd;
  int captures = 0, nested = 0;
  unsigned steps = 0;
  struct Capture {
    const char* start;
    ptrdiff_t length;
  } capture[LUA_MAXCAPTURES];
};

// Looks at the clock once in 100000 steps. When the deadline has passed, StopWhenLate does not
// return but raises a Lua error that jumps over the matcher's frames.
void Step(Matcher& m) {
  if (++m.steps % 100000 == 0) StopWhenLate(m.lua, nullptr);
}

// The end of the item at `p`: one character, class or set.
const char* ItemEnd(Matcher& m, const char* p) {
  char first = *p++;
  if (first == '%') {
    if (p == m.patternEnd) luaL_error(m.lua, "malformed pattern (ends with '%%')");
    return p + 1;
  }
  if (first != '[') return p;
  if (p < m.patternEnd && *p == '^') ++p;
  do {  // a ']' that comes first is one of the set
    if (p == m.patternEnd) luaL_error(m.lua, "malformed pattern (missing ']')");
    // Takes the character after '%' along, so an escaped ']' does not end the set: the item
    // "[%]a]" goes up to the last ']'. At the end of the pattern the condition below goes round
    // once more, to raise the error instead of reading there.
    if (*p++ == '%' && p < m.patternEnd) ++p;
  } while (p == m.patternEnd || *p != ']');
  return p + 1;
}

bool IsOfClass(unsigned char c, char letter) {
  bool is = false;
  switch (std::tolower(static_cast<unsigned char>(letter))) {
    case 'a': is = std::isalpha(c); break;
    case 'c': is = std::iscntrl(c); break;
    case 'd': is = std::isdigit(c); break;
    case 'l': is = std::islower(c); break;
    case 'p': is = std::ispunct(c); break;
    case 's': is = std::isspace(c); break;
    case 'u': is = std::isupper(c); break;
    case 'w': is = std::isalnum(c); break;
    case 'x': is = std::isxdigit(c); break;
    case 'z': is = c == 0; break;
    default: return static_cast<unsigned char>(letter) == c;
  }
  // An upper-case letter is the opposite class: for '7' and "%D", `is` is true and the result
  // false.
  return std::isupper(static_cast<unsigned char>(letter)) ? !is : is;
}

// `p` is at the '[' and `last` at the ']' of the set.
bool IsInSet(unsigned char c, const char* p, const char* last) {
  // The answer for a character that the set lists. With "[^a-c]" it is false: 'b' lies in the
  // range and gives false, while 'x' gets to the end and gives true.
  bool found = true;
  if (p[1] == '^') found = false, ++p;
  while (++p < last) {
    if (*p == '%') {
      if (IsOfClass(c, *++p)) return found;
    } else if (p + 2 < last && p[1] == '-') {
      // A '-' makes a range if a character follows it inside the set; in "[a-]" it stands for
      // itself.
      if (static_cast<unsigned char>(*p) <= c && c <= static_cast<unsigned char>(p[2])) return found;
      p += 2;
    } else if (static_cast<unsigned char>(*p) == c) {
      return found;
    }
  }
  return !found;
}

bool FitsItem(unsigned char c, const char* p, const char* itemEnd) {
  switch (*p) {
    case '.': return true;
    case '%': return IsOfClass(c, p[1]);
    case '[': return IsInSet(c, p, itemEnd - 1);
    default: return static_cast<unsigned char>(*p) == c;
  }
}
// At the end of the text no item fits, not even '.', which ends the repeating loops there.
bool FitsAt(Matcher& m, const char* s, const char* p, const char* itemEnd) {
  Step(m);
  return s < m.end && FitsItem(static_cast<unsigned char>(*s), p, itemEnd);
}

const char* Match(Matcher& m, const char* s, const char* p);

// Takes as many characters as fit, then gives them back one by one until the rest of the pattern,
// behind the suffix, matches. For "a*ab" on "aaab", count reaches 3, where "ab" fails; with count
// 2 it matches.
const char* MatchLongest(Matcher& m, const char* s, const char* p, const char* itemEnd) {
  ptrdiff_t count = 0;
  while (FitsAt(m, s + count, p, itemEnd)) ++count;
  for (; count >= 0; --count)
    if (const char* found = Match(m, s + count, itemEnd + 1)) return found;
  return nullptr;
}
// Tries the rest of the pattern before it takes another character: "a-b" on "aab" looks for "b" at
// offsets 0, 1 and 2.
const char* MatchShortest(Matcher& m, const char* s, const char* p, const char* itemEnd) {
  for (;; ++s) {
    if (const char* found = Match(m, s, itemEnd + 1)) return found;
    if (!FitsAt(m, s, p, itemEnd)) return nullptr;
  }
}

// Matches the rest of the pattern inside this call, so that a failure can take the capture back
// before the caller tries another way.
const char* BeginCapture(Matcher& m, const char* s, const char* p, ptrdiff_t length) {
  if (m.captures >= LUA_MAXCAPTURES) luaL_error(m.lua, "too many captures");
  m.capture[m.captures++] = {s, length};
  const char* found = Match(m, s, p);
  if (!found) --m.captures;
  return found;
}
const char* EndCapture(Matcher& m, const char* s, const char* p) {
  // Finds the latest capture that is still open: in "(a(b))" the first ')' closes index 1, the
  // second index 0.
  int open = m.captures - 1;
  while (open >= 0 && m.capture[open].length != kOpen) --open;
  if (open < 0) luaL_error(m.lua, "invalid pattern capture");
  m.capture[open].length = s - m.capture[open].start;
  const char* found = Match(m, s, p);
  // Open again, because an earlier item may backtrack and reach this ')' at another place in the
  // text.
  if (!found) m.capture[open].length = kOpen;
  return found;
}

// %b(): matches from the first character to the second one that balances it.
const char* MatchBalanced(Matcher& m, const char* s, const char* p) {
  if (m.patternEnd - p < 2) luaL_error(m.lua, "unbalanced pattern");
  if (s >= m.end || *s != *p) return nullptr;
  for (int depth = 1; ++s < m.end;) {
    // The closing character is tested first, so that two equal delimiters end the match instead of
    // nesting. "%b()" on "(a(b)c)" takes depth through 1, 2, 1 and 0.
    if (*s == p[1]) {
      if (--depth == 0) return s + 1;
    } else if (*s == *p) {
      ++depth;
    }
  }
  return nullptr;
}
// %1: matches the text of an earlier capture again.
const char* MatchAgain(Matcher& m, const char* s, char digit) {
  int index = digit - '1';
  if (index < 0 || index >= m.captures || m.capture[index].length == kOpen) luaL_error(m.lua, "invalid capture index");
  // A position capture has the length -2, which the cast would turn into a huge size. It counts as
  // empty text.
  size_t length = static_cast<size_t>(std::max<ptrdiff_t>(m.capture[index].length, 0));
  bool same = static_cast<size_t>(m.end - s) >= length && std::memcmp(m.capture[index].start, s, length) == 0;
  return same ? s + length : nullptr;
}

// Matches item after item. Items that may have to backtrack call Match.
const char* MatchItems(Matcher& m, const char* s, const char* p) {
  while (p != m.patternEnd) {
    Step(m);
    char next = p + 1 < m.patternEnd ? p[1] : '\0';
    // Captures and the suffixes '*', '+' and '-' hand the rest of the pattern on and return its
    // result. Plain items move `s` and `p` on within the loop, so a long plain pattern costs no
    // depth.
    if (*p == '(') return next == ')' ? BeginCapture(m, s, p + 2, kPosition) : BeginCapture(m, s, p + 1, kOpen);
    if (*p == ')') return EndCapture(m, s, p + 1);
    if (*p == '$' && p + 1 == m.patternEnd) return s == m.end ? s : nullptr;
    if (*p == '%' && next == 'b') {
      if (!(s = MatchBalanced(m, s, p + 2))) return nullptr;
      p += 4;
      continue;
    }
    if (*p == '%' && next == 'f') {
      p += 2;
      if (p == m.patternEnd || *p != '[') luaL_error(m.lua, "missing '[' after '%%f' in pattern");
      const char* setEnd = ItemEnd(m, p);
      // "%f" takes no character: it fits where the one before is outside the set and the next one
      // inside. The borders of the text count as '\0', so "%f[%w]" fits at the start of "the".
      auto before = static_cast<unsigned char>(s == m.begin ? '\0' : s[-1]);
      auto here = static_cast<unsigned char>(s == m.end ? '\0' : *s);
      if (IsInSet(before, p, setEnd - 1) || !IsInSet(here, p, setEnd - 1)) return nullptr;
      p = setEnd;
      continue;
    }
    if (*p == '%' && std::isdigit(static_cast<unsigned char>(next))) {
      if (!(s = MatchAgain(m, s, next))) return nullptr;
      p += 2;
      continue;
    }
    const char* itemEnd = ItemEnd(m, p);
    char suffix = itemEnd < m.patternEnd ? *itemEnd : '\0';
    if (suffix == '-') return MatchShortest(m, s, p, itemEnd);
    if (suffix == '*') return MatchLongest(m, s, p, itemEnd);
    bool fits = FitsAt(m, s, p, itemEnd);
    if (suffix == '+') return fits ? MatchLongest(m, s + 1, p, itemEnd) : nullptr;
    if (suffix == '?') {
      // First with the character, then without it; the second way goes on in this loop at the same
      // `s`.
      if (fits)
        if (const char* found = Match(m, s + 1, itemEnd + 1)) return found;
      p = itemEnd + 1;
      continue;
    }
    if (!fits) return nullptr;
    ++s;
    p = itemEnd;
  }
  return s;
}

const char* Match(Matcher& m, const char* s, const char* p) {
  if (++m.nested > kMostNested) luaL_error(m.lua, "pattern too complex");
  const char* found = MatchItems(m, s, p);
  --m.nested;
  return found;
}

// A pattern without captures returns the whole match.
void PushCapture(Matcher& m, int index, const char* s, const char* found) {
  if (index >= m.captures) {
    if (index != 0) luaL_error(m.lua, "invalid capture index");
    lua_pushlstring(m.lua, s, static_cast<size_t>(found - s));
  } else if (m.capture[index].length == kPosition) {
    lua_pushinteger(m.lua, m.capture[index].start - m.begin + 1);
  } else {
    // A pattern such as "(a" can match to its end with the capture still open.
    if (m.capture[index].length == kOpen) luaL_error(m.lua, "unfinished capture");
    lua_pushlstring(m.lua, m.capture[index].start, static_cast<size_t>(m.capture[index].length));
  }
}
// Find passes false for `wholeCounts`, since it gives the place of the match already and adds
// captures only if the pattern has them.
int PushCaptures(Matcher& m, const char* s, const char* found, bool wholeCounts = true) {
  int count = m.captures == 0 && wholeCounts ? 1 : m.captures;
  luaL_checkstack(m.lua, count, "too many captures");
  for (int i = 0; i < count; ++i) PushCapture(m, i, s, found);
  return count;
}

// Starts afresh at `s`, but leaves `steps` as it is, so that many short attempts on a long text
// still add up to a look at the clock.
const char* TryAt(Matcher& m, const char* s, const char* pattern) {
  m.captures = m.nested = 0;
  return Match(m, s, pattern);
}

int FindOrMatch(lua_State* lua, bool find) {
  size_t length, patternLength;
  const char* text = luaL_checklstring(lua, 1, &length);
  const char* pattern = luaL_checklstring(lua, 2, &patternLength);
  ptrdiff_t start = luaL_optinteger(lua, 3, 1);
  // A negative start counts from the end: with length 5, -2 becomes 4 and then offset 3. What lies
  // outside the text moves to its nearest border.
  if (start < 0) start += static_cast<ptrdiff_t>(length) + 1;
  start = std::clamp<ptrdiff_t>(start - 1, 0, static_cast<ptrdiff_t>(length));
  std::string_view wanted(pattern, patternLength);
  if (find && (lua_toboolean(lua, 4) || wanted.find_first_of("^$*+?.([%-") == wanted.npos)) {
    size_t at = std::string_view(text, length).find(wanted, static_cast<size_t>(start));
    if (at == wanted.npos) return lua_pushnil(lua), 1;
    lua_pushinteger(lua, static_cast<lua_Integer>(at + 1));
    lua_pushinteger(lua, static_cast<lua_Integer>(at + patternLength));
    return 2;
  }
  Matcher m{lua, text, text + length, pattern + patternLength};
  bool anchored = wanted.starts_with('^');
  for (const char* s = text + start; s <= m.end; ++s) {
    if (const char* found = TryAt(m, s, pattern + anchored)) {
      if (!find) return PushCaptures(m, s, found);
      // The exclusive end, counted from 0, equals the last character's position counted from 1:
      // "l+" in "hello" covers offsets 2 up to 4 and gives 3 and 4.
      lua_pushinteger(lua, s - text + 1);
      lua_pushinteger(lua, found - text);
      return PushCaptures(m, s, found, false) + 2;
    }
    if (anchored) break;
  }
  return lua_pushnil(lua), 1;
}
int Find(lua_State* lua) { return FindOrMatch(lua, true); }
int MatchText(lua_State* lua) { return FindOrMatch(lua, false); }

// Upvalues: text, pattern, where to go on.
int NextMatch(lua_State* lua) {
  size_t length, patternLength;
  const char* text = lua_tolstring(lua, lua_upvalueindex(1), &length);
  const char* pattern = lua_tolstring(lua, lua_upvalueindex(2), &patternLength);
  Matcher m{lua, text, text + length, pattern + patternLength};
  // A '^' is not skipped here and stands for itself. After an empty match at the end of the text,
  // the start lies one behind it; the loop is then not entered, and returning nothing ends the
  // iteration.
  for (const char* s = text + lua_tointeger(lua, lua_upvalueindex(3)); s <= m.end; ++s) {
    const char* found = TryAt(m, s, pattern);
    if (!found) continue;
    // After an empty match, the next search begins one character later.
    lua_pushinteger(lua, found - text + (found == s));
    lua_replace(lua, lua_upvalueindex(3));
    return PushCaptures(m, s, found);
  }
  return 0;
}
int EachMatch(lua_State* lua) {
  // Turns a number into a string in its stack slot, so NextMatch finds strings in its upvalues,
  // which also keep them alive between calls.
  luaL_checkstring(lua, 1);
  luaL_checkstring(lua, 2);
  lua_settop(lua, 2);
  lua_pushinteger(lua, 0);
  lua_pushcclosure(lua, &NextMatch, 3);
  return 1;
}

// The buffer may keep pieces on top of the stack. So the replacement is reached by its fixed index
// 3, and what is pushed here must be gone or added to the buffer at the end.
void AddReplacement(Matcher& m, luaL_Buffer& result, const char* s, const char* found) {
  lua_State* lua = m.lua;
  int kind = lua_type(lua, 3);
  if (kind == LUA_TSTRING || kind == LUA_TNUMBER) {
    size_t length;
    const char* text = lua_tolstring(lua, 3, &length);
    for (size_t i = 0; i < length; ++i) {
      if (text[i] != '%' || ++i == length) {
        luaL_addchar(&result, i < length ? text[i] : '\0');
      } else if (!std::isdigit(static_cast<unsigned char>(text[i]))) {
        luaL_addchar(&result, text[i]);
      } else if (text[i] == '0') {
        luaL_addlstring(&result, s, static_cast<size_t>(found - s));
      } else {
        // '1' becomes index 0, so "%1" gives the whole match when the pattern has no captures.
        PushCapture(m, text[i] - '1', s, found);
        luaL_addvalue(&result);
      }
    }
    return;
  }
  if (kind == LUA_TFUNCTION) {
    lua_pushvalue(lua, 3);
    lua_call(lua, PushCaptures(m, s, found), 1);
  } else {
    PushCapture(m, 0, s, found);
    lua_gettable(lua, 3);
  }
  if (!lua_toboolean(lua, -1)) {
    lua_pop(lua, 1);
    lua_pushlstring(lua, s, static_cast<size_t>(found - s));  // nothing to put in its place: the text stays
  } else if (!lua_isstring(lua, -1)) {
    luaL_error(lua, "invalid replacement value (a %s)", luaL_typename(lua, -1));
  }
  luaL_addvalue(&result);
}

int Replace(lua_State* lua) {
  size_t length, patternLength;
  const char* text = luaL_checklstring(lua, 1, &length);
  const char* pattern = luaL_checklstring(lua, 2, &patternLength);
  int kind = lua_type(lua, 3);
  luaL_argcheck(lua, kind == LUA_TNUMBER || kind == LUA_TSTRING || kind == LUA_TFUNCTION || kind == LUA_TTABLE, 3,
                "string/function/table expected");
  // A text of n characters has at most n + 1 places for a match: an empty pattern fits "abc" 4
  // times, and "-" makes it "-a-b-c-".
  lua_Integer most = luaL_optinteger(lua, 4, static_cast<lua_Integer>(length + 1)), count = 0;
  bool anchored = patternLength > 0 && *pattern == '^';
  Matcher m{lua, text, text + length, pattern + patternLength};
  luaL_Buffer result;
  luaL_buffinit(lua, &result);
  const char* s = text;
  while (count < most) {
    const char* found = TryAt(m, s, pattern + anchored);
    if (found) {
      ++count;
      AddReplacement(m, result, s, found);
    }
    // An empty match does not move `s`, so one character is copied as after a failure; otherwise
    // the loop would stay at the same place.
    if (found && found > s)
      s = found;
    else if (s < m.end)
      luaL_addchar(&result, *s++);
    else
      break;
    if (anchored) break;
  }
  luaL_addlstring(&result, s, static_cast<size_t>(m.end - s));
  luaL_pushresult(&result);
  lua_pushinteger(lua, count);
  return 2;
}

int Repeat(lua_State* lua) {
  size_t length;
  const char* text = luaL_checklstring(lua, 1, &length);
  lua_Number times = luaL_checknumber(lua, 2);
  // The negated test also catches NaN. An empty text ends here because its product below would be
  // 0 for a huge number of times.
  if (!(times >= 1) || length == 0) return lua_pushliteral(lua, ""), 1;
  if (times * static_cast<double>(length) > kMostMemory / 4) return luaL_error(lua, "resulting string too large");
  luaL_Buffer result;
  luaL_buffinit(lua, &result);
  for (auto left = static_cast<size_t>(times); left > 0; --left) luaL_addlstring(&result, text, length);
  luaL_pushresult(&result);
  return 1;
}

}  // namespace

// Overwrites these entries in the existing `string` table, so the standard libraries must be open
// before. The metatable of strings uses the same table, so text:find() comes here too.
void OpenPatterns(lua_State* lua) {
  static const luaL_Reg functions[] = {{"find", &Find},    {"match", &MatchText}, {"gmatch", &EachMatch},
                                       {"gsub", &Replace}, {"rep", &Repeat},      {nullptr, nullptr}};
  luaL_register(lua, "string", functions);
  lua_pop(lua, 1);
}

}  // namespace scripting
