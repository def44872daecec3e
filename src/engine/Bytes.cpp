/*
 * Packs and unpacks lengths, texts and byte runs with bounds checks, where a failed read moves the
 * reader to the end and a failed write blocks later ones, and computes checksums.
 */
#include "engine/Bytes.h"

#include <zlib.h>

namespace engine {

uint32_t ByteReader::ReadLength7() {
  uint32_t value = 0;
  for (int shift = 0; shift < 35; shift += 7) {
    uint8_t byte = Read<uint8_t>();
    // Without this the zero from a failed read would pass as the last group.
    if (!ok_) return 0;
    if (shift == 28 && byte > 7) break;  // the length would not fit into 31 bits
    value |= static_cast<uint32_t>(byte & 0x7f) << shift;
    if (byte < 0x80) return value;
  }
  Fail();
  return 0;
}

std::string ByteReader::ReadText() { return std::string(AsText(ReadBytes(ReadLength7()))); }

std::span<const uint8_t> ByteReader::ReadBytes(size_t count) {
  if (!Need(count)) return {};
  auto part = data_.subspan(position_, count);
  position_ += count;
  return part;
}

// The high bit marks that more follows: 300 becomes AC 02, read back as 44 + (2 << 7).
void ByteWriter::WriteLength7(uint32_t length) {
  for (; length >= 0x80; length >>= 7) Write<uint8_t>(static_cast<uint8_t>(length | 0x80));
  Write<uint8_t>(static_cast<uint8_t>(length));
}

void ByteWriter::WriteText(std::string_view text) {
  WriteLength7(static_cast<uint32_t>(text.size()));
  WriteBytes(AsBytes(text));
}

void ByteWriter::WriteBytes(std::span<const uint8_t> bytes) {
  if (bytes.empty() || !ok_) return;
  if (!fixed_) {
    own_.insert(own_.end(), bytes.begin(), bytes.end());
  } else if (bytes.size() > target_.size() - position_) {
    // Nothing is written in part, and the position stays.
    ok_ = false;
    return;
  } else {
    std::memcpy(target_.data() + position_, bytes.data(), bytes.size());
  }
  position_ += bytes.size();
}

uint32_t Crc32(std::span<const uint8_t> bytes) { return static_cast<uint32_t>(crc32_z(0, bytes.data(), bytes.size())); }

}  // namespace engine
