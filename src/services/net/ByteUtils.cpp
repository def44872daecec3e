/*
 * Prints bytes as a hex dump, recognises byte-order marks and decodes variable-length integers,
 * with no state kept between calls.
 */
#include "net/ByteUtils.h"

#include <algorithm>
#include <stdexcept>
#include <vector>

#include "core/TextFormat.h"

std::string ByteUtils::FormatBytes(Bytes bytes) { return FormatBytes(bytes, 0, static_cast<int>(bytes.size())); }

std::string ByteUtils::FormatBytes(Bytes bytes, int start, int length) {
  std::string text = Format("FormatBytes, length: {0}\n", length);
  Bytes shown = bytes.subspan(static_cast<size_t>(start), static_cast<size_t>(length));
  for (int i = 0; i < length; ++i) {
    if (i % 16 == 0) text += Format("{0:X8}  ", i);
    text += Format("{0:X2}", shown[static_cast<size_t>(i)]);
    text += (i + 1) % 16 == 0 ? "\n" : (i + 1) % 8 == 0 ? " - " : " ";
  }
  return text;
}

int ByteUtils::GetBomb(Bytes data) {
  // The order gives the result numbers and also matters for matching: FF FE 00 00 begins with FF
  // FE, so the longer mark must be tried first.
  static const std::vector<uint8_t> marks[] = {
      {0xEF, 0xBB, 0xBF}, {0, 0, 0xFE, 0xFF}, {0xFF, 0xFE, 0, 0}, {0xFE, 0xFF}, {0xFF, 0xFE}};
  auto found = std::find_if(std::begin(marks), std::end(marks), [=](auto& mark) { return IsEqual(data, mark); });
  return found == std::end(marks) ? 0 : static_cast<int>(found - std::begin(marks)) + 1;
}

bool ByteUtils::IsEqual(Bytes data, Bytes values) {
  // The size test comes first so that std::equal cannot run past `data`.
  return data.size() >= values.size() && std::equal(values.begin(), values.end(), data.begin());
}

// For example AC 02 gives 0x2C + (2 << 7) = 300 and moves `start` by 2. When it throws, `start`
// stays behind the bytes already taken.
int32_t ByteUtils::Read7BitEncodedInt(Bytes buff, int& start) {
  uint32_t value = 0;
  for (int shift = 0; shift < 35; shift += 7) {
    if (static_cast<size_t>(start) >= buff.size()) throw std::out_of_range("the bytes end inside a number");
    uint32_t byte = buff[static_cast<size_t>(start++)];
    value |= (byte & 0x7F) << shift;
    if (byte < 0x80) return static_cast<int32_t>(value);
  }
  throw std::runtime_error("Too many bytes in what should have been a 7 bit encoded Int32.");
}
