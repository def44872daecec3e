/*
 * Draws a text as a black and white QR code with qrencode, and finds the text of such a code in a
 * picture with zbar. Both directions use pixels with the bottom row first, so each flips rows
 * between that order and the top-first order of the libraries. Neither function keeps state
 * between calls.
 */
#include "engine/QrCode.h"

#include <qrencode.h>
#include <zbar.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

namespace engine {

std::vector<uint32_t> QrCodePixels(const std::string& text, int width, int height) {
  constexpr int kEdge = 4;  // white cells that readers need around a code
  std::unique_ptr<QRcode, decltype(&QRcode_free)> code(QRcode_encodeString(text.c_str(), 0, QR_ECLEVEL_L, QR_MODE_8, 1),
                                                       &QRcode_free);
  if (!code) throw std::invalid_argument("no QR code holds this text");
  // The scale is whole pixels per cell: 21 cells in a 256 by 256 picture give 256 / 29 = 8, so the
  // code is 168 pixels wide and starts 44 from the left.
  int cells = code->width, scale = std::min(width, height) / (cells + 2 * kEdge);
  if (scale < 1) throw std::invalid_argument("the picture is too small for its QR code");
  constexpr uint32_t kWhite = 0xffffffff, kBlack = 0xff000000;
  std::vector<uint32_t> pixels(static_cast<size_t>(width) * static_cast<size_t>(height), kWhite);
  int left = (width - cells * scale) / 2, top = (height - cells * scale) / 2;
  // Only the lowest bit of a cell tells black from white; the other bits carry further
  // information.
  for (int y = 0; y < cells * scale; ++y)
    for (int x = 0; x < cells * scale; ++x)
      if (code->data[y / scale * cells + x / scale] & 1)
        pixels[static_cast<size_t>((height - 1 - top - y) * width + left + x)] = kBlack;
  return pixels;
}

std::optional<std::string> ReadQrCode(int width, int height, const std::vector<uint32_t>& pixels) {
  std::vector<uint8_t> gray(pixels.size());
  auto row = static_cast<size_t>(width);
  // With 4 by 3 pixels, i = 1 reads pixel 12 - 4 + 1 = 9, in the last stored row.
  for (size_t i = 0; i < pixels.size(); ++i) {
    uint32_t pixel = pixels[pixels.size() - (i / row + 1) * row + i % row];  // the reader expects the top row first
    // Red is the lowest byte. The weights add up to 256, so white stays 255 after the shift.
    gray[i] = static_cast<uint8_t>(((pixel & 0xff) * 77 + (pixel >> 8 & 0xff) * 150 + (pixel >> 16 & 0xff) * 29) >> 8);
  }
  zbar::ImageScanner reader;
  // Turns every kind of code off first, so that only QR codes are looked for.
  reader.set_config(zbar::ZBAR_NONE, zbar::ZBAR_CFG_ENABLE, 0);
  reader.set_config(zbar::ZBAR_QRCODE, zbar::ZBAR_CFG_ENABLE, 1);
  reader.set_config(zbar::ZBAR_QRCODE, zbar::ZBAR_CFG_BINARY, 1);  // plain bytes; else the reader guesses an encoding
  zbar::Image image(static_cast<unsigned>(width), static_cast<unsigned>(height), "Y800", gray.data(), gray.size());
  if (reader.scan(image) <= 0) return {};
  return image.symbol_begin()->get_data();
}

}  // namespace engine
