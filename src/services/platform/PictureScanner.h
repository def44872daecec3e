// Replaces a camera: shows picture files one after the other.
#pragma once

#include <filesystem>
#include <optional>
#include <vector>

#include "platform/CodeScanner.h"

class PictureScanner : public CodeScanner {
 public:
  // `source` is a picture or a folder of pictures, of which the newest is shown first.
  explicit PictureScanner(std::filesystem::path source) : source_(std::move(source)) {}
  ~PictureScanner() override;

  void Update() override;
  void Scan(Found found) override { found_ = std::move(found); }
  void Stop() override { found_ = nullptr; }

 private:
  struct Shown {
    std::filesystem::path path;
    std::filesystem::file_time_type time;
    bool operator==(const Shown&) const = default;
  };
  void FindPictures();
  void ShowNext();
  void Show(const engine::Texture& picture);

  std::filesystem::path source_;
  std::vector<Shown> waiting_;  // the next one is the last
  Shown shown_;
  engine::Ref<engine::Texture> view_;
  std::optional<std::string> text_;  // the code in the present picture
  double nextAt_ = 0;
  Found found_;
};
