// What a picture may cost. The game chooses a level; all that is drawn asks here what it may spend.
#pragma once

namespace engine {

struct Quality {
  float reach;      // how far scenery, its fine forms and effects are drawn: times the distances that content gives
  float particles;  // share of the particles that are born
  float mirrors;    // metres around the camera within which wet roads mirror; 0: none does
  int samples;      // most samples a pixel

  // What Screen::qualityLevel stands for.
  static const Quality& Now();
};

}  // namespace engine
