// The time that the simulation owes, and takes step by step. There are about as many pictures a second as steps, but no
// two clocks agree quite. If only whole steps counted, many a picture would have none and the next one two, and karts
// would jerk. So each picture has its step, as long as the simulation is not a whole one ahead, and further ones when
// half of them is owed.
#pragma once

class OwedSteps {
 public:
  // Once for each picture.
  void Owe(float seconds) { owed_ += seconds, isFirst_ = true; }
  bool Take(float step) {
    if (owed_ <= (isFirst_ ? 0 : step / 2)) return false;
    owed_ -= step;
    isFirst_ = false;
    return true;
  }

 private:
  float owed_ = 0;  // less than nothing when the simulation is ahead
  bool isFirst_ = true;
};
