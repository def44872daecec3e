// Pictures shown one after the other on the object's image.
#pragma once

#include <string>
#include <vector>

#include "engine/Ui.h"

class SequenceFrame : public engine::Component {
 public:
  std::string AssetBundleName, PicName;  // the number of the picture stands where "{0}" is
  float Interval = 0;                    // seconds a picture
  int StartFrame = 1, Frames = 0;
  int LoopTimes = 0;  // it goes on while it is shown, whatever this says
  bool ClearOnStop = false;

  void Play();
  void Stop();
  void Clear();

  void Awake() override;
  void OnEnable() override { Play(); }
  void OnDisable() override { Stop(); }
  void Update() override;

 private:
  void Load();
  engine::Ref<engine::Image> image;
  std::vector<engine::Ref<engine::Sprite>> sprites;  // those that have come
  int currFrame = 0, currLoop = 0;
  uint32_t request_ = 0;
  bool isPlaying = false, isValid = false;
  float frameTimer = 0;  // left for this picture; 0: it stands still
};
