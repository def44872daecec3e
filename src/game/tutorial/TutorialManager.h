#pragma once

// The lessons inside the menus. There are none yet, so none is unfinished.
struct TutorialManager {
  static void Init() {}
  static void Update() {}
  static void OnInstanceGameFinish(int sectionId, bool passed) {}
};
