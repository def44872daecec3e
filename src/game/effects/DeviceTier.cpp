/*
 * Chooses a graphics tier by comparing a machine with rows of the configuration tables. A row that
 * names the model decides alone; failing that, the best row whose demands the machine meets
 * counts, up to QL_High. Phones from the fully listed maker are looked up by exact name instead,
 * and their picture size is worked out from the screen alone.
 */
#include "effects/DeviceTier.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "config/RzConfig.h"
#include "core/StringUtils.h"
#include "effects/RzGFXQuality.h"

static int Clamped(int tier) { return std::clamp<int>(tier, QL_Low, QL_Cnt); }
static std::string Plain(std::string_view text) { return StringUtils::ToLower(StringUtils::Trim(text)); }

// Some machines report their maker's name in front of the model's.
static bool IsModel(const std::string& device, const std::string& row) {
  if (device == row) return true;
  const auto& companies = RzConfig::Instance().AndroidCompanyCfg.android_companies;
  return std::any_of(companies.begin(), companies.end(), [&](const auto& company) {
    std::string maker = Plain(company->company_name);
    // With the maker "acme", the device "acme x1" leaves " x1", which is trimmed and matches the
    // row "x1".
    return device.starts_with(maker) && Plain(device.substr(maker.size())) == row;
  });
}

// The largest screen, in pixels, that a row with this text is for; none when the text cannot be read.
static std::optional<int64_t> PixelsOf(const std::string& screenSize) {
  // No screen is larger than this, so the row fits them all.
  if (StringUtils::Trim(screenSize) == "any") return std::numeric_limits<int64_t>::max();
  auto sides = StringUtils::Split(screenSize, 'x');
  if (sides.size() != 2) return {};
  auto width = StringUtils::ParseInt(sides[0]), height = StringUtils::ParseInt(sides[1]);
  if (!width || !height) return {};
  // Widened before multiplying, so that large sides cannot overflow an int. "1280x720" gives
  // 921600.
  return int64_t{*width} * *height;
}

int TierOf(const DeviceFacts& device) {
  const RzConfig& tables = RzConfig::Instance();
  std::string model = Plain(device.model);
  int tier = RzGFXQualityLevel::Invalid;
  // The search goes on after a match: if several rows name the model, the last one wins.
  for (const auto& row : tables.AndroidEffectSettingCfg.android_effect_settings)
    if (IsModel(model, Plain(row->device_model))) tier = Clamped(row->setting_id);
  if (tier != RzGFXQualityLevel::Invalid) return tier;
  tier = QL_Low;
  // The order of the rows does not matter, since a row must beat the tier found so far. One whose
  // screen size cannot be read is passed over.
  for (const auto& row : tables.AndroidCommEffectSettingCfg.android_comm_effect_settings) {
    auto pixels = PixelsOf(row->screen_size);
    if (pixels && *pixels >= device.pixels && device.memory >= row->mem_size && device.cores >= row->core_num &&
        device.megahertz >= row->cpu_freq && row->setting_id > tier)
      tier = Clamped(row->setting_id);
  }
  return std::min<int>(tier, QL_High);
}

int TierOfListedPhone(const std::string& model) {
  // The tool that makes the tables cannot write commas: names of models have underscores in their place.
  for (const auto& row : RzConfig::Instance().IOSEffectSettingCfg.ios_effect_settings) {
    std::string listed = row->device_model;
    std::replace(listed.begin(), listed.end(), '_', ',');
    // Unlike in TierOf, upper and lower case count here. A row "phone9_1" stands for "phone9,1".
    if (listed == model) return Clamped(row->setting_id);
  }
  return QL_High;
}

PictureSize UsualSizeOfListedPhone(PictureSize screen) {
  constexpr int kShorterSide = 720;
  int shorter = std::min(screen.width, screen.height);
  if (shorter <= kShorterSide || screen.width == screen.height) return screen;
  // A screen of 1170 x 2532 becomes 720 x 1558: 2532 * 720 / 1170 is 1558.15, rounded. The shorter
  // side is set directly and so is exactly 720.
  auto scaled = [&](int side) {
    return side == shorter ? kShorterSide
                           : static_cast<int>(std::nearbyint(side * (kShorterSide / static_cast<float>(shorter))));
  };
  return {scaled(screen.width), scaled(screen.height)};
}
