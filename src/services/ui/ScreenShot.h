// Pictures that scripts take, and the one of the scene that lies behind panels.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/Camera.h"

class ScreenShot {
 public:
  // As large as the screen was at the start. Made on first use, and again after Destory.
  static std::shared_ptr<ScreenShot> Instance();
  static void Destory();

  // What these cameras see, one over the other in this order, becomes the picture.
  void RenderByCameras(const std::vector<engine::Ref<engine::Camera>>& cameras);
  // As a PNG file. Without a path it gets a name of its own below SAVEDIR.
  void SaveToFile(const std::string& path);
  static void SaveFileToPhotoAlbum(const std::string& filePath);
  // A new texture.
  static engine::Texture* ScaleTextureBilinear(engine::Needed<engine::Texture> texture, float scaleFactor);

  engine::Texture* Texture() const { return texture_; }
  const std::optional<std::string>& SavePath() const { return savePath_; }  // of the last file
  static std::string SAVEDIR();

 private:
  ScreenShot();
  int Width = 1920, Heigh = 1080;
  engine::Ref<engine::Texture> texture_;
  std::optional<std::string> savePath_;
  static std::shared_ptr<ScreenShot> instance;
};

struct PhotoAlbum {
  // A folder of its own among the user's pictures: the game replaces none that it has not made.
  static std::string Folder();
  // Copies a picture into the user's own folder for them. The callback hears of success only: a failure throws.
  static void SaveExisting(const std::string& filePath, const std::function<void()>& callback = {});
};

// Each panel that lies on a picture of the scene has one of these. They share the picture, which is taken when the
// first of them asks for it.
class Screenshot {
 public:
  enum State { None, Used, Released };

  engine::Texture* Texture();
  // For good.
  void Release();

  static void AddRef();
  static void DecRef() { --_ref_count; }
  static void Create();
  static void Destroy() {}  // the picture is kept for the next panel

 private:
  State _state = None;
  static inline engine::Ref<engine::Texture> _rt;
  static inline int _ref_count = 0;
};
