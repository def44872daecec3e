// Texts as square codes that phones read.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace engine {

// Black on white with a white edge, as large as whole pixels allow. Throws for a text that no code holds, and for a
// picture that is too small.
std::vector<uint32_t> QrCodePixels(const std::string& text, int width, int height);
// What the first code on a picture says; none when there is none.
std::optional<std::string> ReadQrCode(int width, int height, const std::vector<uint32_t>& pixels);

}  // namespace engine
