// Texts as square codes that phones read.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace engine {

// Black on white with a white edge, as large as whole pixels allow. Throws when the text is too long for a code, or the
// picture too small.
std::vector<uint32_t> QrCodePixels(const std::string& text, int width, int height);
// The text of the first code found in a picture; none when there is no code.
std::optional<std::string> ReadQrCode(int width, int height, const std::vector<uint32_t>& pixels);

}  // namespace engine
