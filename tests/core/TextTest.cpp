/*
 * Checks the text helpers at their edges: formatting, INI and query texts, numbers out of
 * dictionaries, splitting, and vectors read from text. Tables of input and expected output carry
 * the formatting and INI rules, so a new rule there needs only a new row. Where a format has a
 * reading and a writing side, the tests also compare the two.
 */
#include <gtest/gtest.h>

#include "core/DateTime.h"
#include "core/StringUtils.h"
#include "core/TextFormat.h"
#include "engine/Types.h"

using namespace engine;

TEST(TextFormat, WritesEachKindOfPlace) {
  struct Case {
    const char* format;
    Value argument;
    const char* text;
  };
  // Floats are written with the fewest digits that fit a float, so 0.1f is 0.1. The int64
  // 9007199254740993 is 2^53 + 1, which a double cannot hold, so it must not pass through one.
  // Halves round away from zero, and a negative number that rounds to zero loses its sign. Padding
  // with D counts digits without the sign, while a field width counts characters, not bytes: two
  // Chinese characters in a width of 4 get two spaces.
  const Case cases[] = {
      {"{0}", 1.5f, "1.5"},
      {"{0}", 0.1f, "0.1"},
      {"{0}", 1'600'000'000'000.25, "1600000000000.25"},
      {"{0}", -1234.5678901, "-1234.5678901"},
      {"{0}", 9007199254740991.0, "9007199254740991"},
      {"{0}", 0.0, "0"},
      {"{0}", 1e-7, "1e-07"},
      {"{0}", Vector2{8192.1f, -0.1f}, "(8192.1, -0.1)"},
      {"{0}", true, "True"},
      {"{0}", int64_t{9007199254740993}, "9007199254740993"},
      {"log{0:d3}.txt", 7, "log007.txt"},
      {"{0:D2}", -5, "-05"},
      {"{0:D2}", 123, "123"},
      {"{0:N0}", 1234567, "1,234,567"},
      {"{0:N0}", 100, "100"},
      {"{0:N2}", -1234.5, "-1,234.50"},
      {"{0:F2}", 3.14159, "3.14"},
      {"{0:F0}", 2.5, "3"},
      {"{0:F2}", 0.125, "0.13"},
      {"{0:F1}", -0.01, "0.0"},
      {"{0:f3}", 59.9996, "60.000"},
      {"{0:X8}", -1, "FFFFFFFF"},
      {"{0:x}", 255, "ff"},
      {"{0:0.######}", 0.25, "0.25"},
      {"{0:0.######}", 3.0, "3"},
      {"{0:0.######}", -0.5, "-0.5"},
      {"{0:00}", 5, "05"},
      {"{0,5}|", 42, "   42|"},
      {"{0,-5}|", "ab", "ab   |"},
      {"{0,4}|", "赛车", "  赛车|"},
      {"{{{0}}}", 1, "{1}"},
      {"{0} {0}", "twice", "twice twice"},
      {"{0:d999999999}", 1, nullptr},  // a format out of a data file must not fill the memory
      {"{0,-2147483648}", 1, nullptr},
  };
  for (const Case& test : cases) {
    // A row without a text accepts any output that stays short, since only the size matters for
    // such huge widths.
    if (test.text)
      EXPECT_EQ(Format(test.format, test.argument), test.text) << test.format;
    else
      EXPECT_LE(Format(test.format, test.argument).size(), 1000u) << test.format;
  }
  // The format itself contains a colon, so only the first one may separate it from the index.
  EXPECT_EQ(Format("{0:yyyy-MM-dd HH:mm}", ValueTraits<DateTime>::To(DateTime(2026, 3, 4, 5, 6))), "2026-03-04 05:06");
}

TEST(TextFormat, RefusesWhatItCannotFill) {
  // There is one argument, so index 1 is already out of range. The last index is too large for 32
  // bits and must fail as well, not wrap round to a valid one.
  for (const char* format : {"{1}", "{", "}", "{0", "{}", "{a}", "{-1}", "{99999999999}"})
    EXPECT_THROW(Format(format, 1), FormatError) << format;
}

TEST(IniText, IsReadLineByLine) {
  struct Case {
    const char* text;
    StringDict values;
  };
  // A line splits at its first equals sign, spaces are kept, and a line without the sign is
  // dropped. Only # in the first column makes a comment; // is part of the key. A backslash does
  // not escape itself: two of them before n give one backslash and a line break. Unknown escapes
  // stay as they are, and of equal keys the last one wins.
  const Case cases[] = {
      {"a=b=c", {{"a", "b=c"}}},
      {" a = b ", {{" a ", " b "}}},
      {"=v\nx=\nabc", {{"", "v"}, {"x", ""}}},
      {"#a=1\n//b=2\n #c=3", {{"//b", "2"}, {" #c", "3"}}},
      {"a=1\r\n\r\n\nb=2\rc=3\n", {{"a", "1"}, {"b", "2"}, {"c", "3"}}},
      {"a=\\q\\", {{"a", "\\q\\"}}},
      {"a=\\\\n", {{"a", "\\\n"}}},
      {"a=x\\ty\\r\\n", {{"a", "x\ty\r\n"}}},
      {"a=1\na=2", {{"a", "2"}}},
      {"", {}},
  };
  for (const Case& test : cases) EXPECT_EQ(TextParser::ParseIni(test.text), test.values) << test.text;
  StringDict values{{"b", "line\r\nnext\t"}, {"a", "赛车=1"}, {"", ""}};
  // The lines come out in key order. Line breaks are escaped because they would otherwise end the
  // entry, and reading the text back restores them.
  EXPECT_EQ(TextParser::SaveIni(values), "=\na=赛车=1\nb=line\\r\\nnext\\t");
  EXPECT_EQ(TextParser::ParseIni(TextParser::SaveIni(values)), values);
}

TEST(QueryText, KeepsOnlyWellFormedPairs) {
  StringDict values;
  // Both & and a line break separate pairs. Unlike in an INI text, lines with // are skipped and
  // an empty key is refused, while an empty value is kept.
  TextParser::ParseUrl("a=1&b=2=3\n#c=4\n//d=5\n&&e&=f\ng=", values);
  EXPECT_EQ(values, (StringDict{{"a", "1"}, {"b", "2=3"}, {"g", ""}}));
  EXPECT_EQ(TextParser::EncodeUrl({{"a", "1"}, {"b", ""}}), "a=1&b=");
  EXPECT_EQ(TextParser::EncodeUrl({}), "");
}

TEST(StringDictUtils, GivesTheDefaultForWhatIsNoNumber) {
  // Spaces around a number and a plus sign are allowed. The value of big is 2^64 - 1: too large
  // for an int, which gives the default, but just right for GetULong.
  StringDict values{{"n", " -12 "}, {"plus", "+5"}, {"big", "18446744073709551615"},
                    {"f", "1.5"},   {"x", "12x"},   {"", "7"}};
  EXPECT_EQ(StringDictUtils::GetInt(values, "n", 1), -12);
  EXPECT_EQ(StringDictUtils::GetInt(values, "plus", 1), 5);
  EXPECT_EQ(StringDictUtils::GetInt(values, "big", 1), 1);
  EXPECT_EQ(StringDictUtils::GetULong(values, "big", 1), 18446744073709551615ull);
  // A fraction is not cut down to 1 as a whole number; the result is the default, which happens to
  // be 1 too.
  EXPECT_EQ(StringDictUtils::GetInt(values, "f", 1), 1);
  EXPECT_FLOAT_EQ(StringDictUtils::GetFloat(values, "f", 1), 1.5f);
  EXPECT_EQ(StringDictUtils::GetInt(values, "x", 1), 1);
  EXPECT_EQ(StringDictUtils::GetInt(values, "missing", 1), 1);
}

TEST(StringUtils, SplitsAndCuts) {
  using Words = std::vector<std::string>;
  EXPECT_EQ(StringUtils::SplitArgs("  go  now "), (Words{"go", "now"}));
  EXPECT_TRUE(StringUtils::SplitArgs("   ").empty());
  // Empty parts between separators are kept here, unlike in SplitArgs, but an empty text gives no
  // parts at all.
  EXPECT_EQ(StringUtils::ParseStringArr("a,,b", ','), (Words{"a", "", "b"}));
  EXPECT_TRUE(StringUtils::ParseStringArr("", ',').empty());
  EXPECT_EQ(StringUtils::SplitWithPattern("a1b22", "[0-9]+"), (Words{"a", "1", "b", "22"}));
  EXPECT_EQ(StringUtils::Slice("<b>text</b>", "<b>", "</b>"), "text");
  EXPECT_EQ(StringUtils::Slice("</b>text<b>", "<b>", "</b>"), std::nullopt);
  EXPECT_EQ(StringUtils::Limit("abcdef", 3), "abc");
  EXPECT_EQ(StringUtils::Limit("ab", 3), "ab");
  EXPECT_EQ(StringUtils::Limit("检测到死循环", 2), "检测") << "characters, not bytes";
  EXPECT_EQ(StringUtils::CheckIsNull(""), "0");
  EXPECT_EQ(StringUtils::FormatList(std::vector<int>{1, 2, 3}), "1, 2, 3");
  EXPECT_EQ(StringUtils::FormatList(Words{"", "b"}), ", b");
  const Words lines{"net: a", "", "ui: b", "net: c", "gm: d"};
  // The filter is a list of words, and one match is enough. Three lines fit, and the last two of
  // them are returned in their old order.
  EXPECT_EQ(StringUtils::GetLastLines(lines, "net gm", 2), "net: c\r\ngm: d");
  EXPECT_EQ(StringUtils::GetLastLines(lines, "", 3), "ui: b\r\nnet: c\r\ngm: d");
}

TEST(DataParse, ReadsWhatItWrites) {
  EXPECT_EQ(DataParse::ToString(Vector3{1, 0.1f, -2.5f}), "1,0.1,-2.5");
  // A space before a number and a surplus fourth number do no harm. An empty text gives the
  // default where there is one; GetVector4 without a default throws, as it does for too few
  // numbers.
  EXPECT_EQ(DataParse::GetVector3("1, 0.1,-2.5,9"), (Vector3{1, 0.1f, -2.5f}));
  EXPECT_EQ(DataParse::GetVector3("", {7, 8, 9}), (Vector3{7, 8, 9}));
  EXPECT_EQ(DataParse::GetQuaternion(""), Quaternion());
  for (const char* text : {"1,2", "1,x,3", ""}) EXPECT_ANY_THROW(DataParse::GetVector4(text)) << text;
  EXPECT_TRUE(DataParse::GetBool("1"));
  EXPECT_FALSE(DataParse::GetBool("true"));
}
