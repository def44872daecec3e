/*
 * Thins the steps of a race down to a few samples per kart, packs them into bytes, reads them back
 * and moves a kart along them. Keep runs after a step and parks samples in pending_ until the
 * curve from Between no longer fits them. Play draws the same curve, so a change to Between also
 * changes how existing recordings look. Write and Read have to agree on the order of fields. When
 * Read refuses the bytes it leaves no drives, and Play then answers false.
 */
#include "simulation/Recorder.h"

#include <algorithm>

namespace sim {

namespace {

constexpr uint32_t kMagic = 0x59504c52;  // "RLPY"
constexpr float kNear = 0.04f;           // metres that the way between two samples may be off
constexpr float kSpins = 0.37f;          // sine of half the turn between two samples, from which on a kart spins
constexpr size_t kMostBytes = 900000;
// Bytes of one written sample: time 4, place 12, rotation 16, the four other floats 16, status and
// word 8, lap 2. It has to change together with Write and Read.
constexpr size_t kSampleSize = 58;

// The place between two samples, on a curve that has the speed of each at its ends.
V3 Between(const Recording::Sample& a, const Recording::Sample& b, float t) {
  float span = b.time - a.time;
  // The speeds are scaled by the span because t runs from 0 to 1 across it: 20 m/s over half a
  // second gives a tangent of 10 m.
  V3 va = Forward(a.rot) * (a.speed * span), vb = Forward(b.rot) * (b.speed * span);
  // A sliding kart does not go where its nose points, but its way turns as its nose does. Where it spins or
  // stands, the way is a straight line.
  V3 chord = b.pos - a.pos, way = Normal(chord, Forward(a.rot)), turn = (Normal(va, way) - Normal(vb, way)) * 0.5f;
  // With both tangents equal to the chord, the cubic below shrinks to a.pos + chord * t. The limit
  // of 0.37 is reached at a turn of about 43 degrees.
  if (Length(chord) < 0.01f || Length(turn) > kSpins)
    va = vb = chord;
  else
    va = Normal(way + turn) * Length(va), vb = Normal(way - turn) * Length(vb);
  // Cubic Hermite weights. At t = 0.5 each place weighs 0.5, and the tangents weigh 0.125 and
  // -0.125.
  float t2 = t * t, t3 = t2 * t;
  return a.pos * (2 * t3 - 3 * t2 + 1) + va * (t3 - 2 * t2 + t) + b.pos * (3 * t2 - 2 * t3) + vb * (t3 - t2);
}

Recording::Sample SampleOf(const World& world, int index) {
  const Kart& kart = world.state.karts[index];
  return {world.state.time, kart.pos,      LookAlong(kart.heading, kart.up),
          kart.speed,       kart.distance, kart.grounded ? 0 : kart.place.height,
          kart.visualYaw,   kart.Status(), kart.applied,
          kart.lap};
}

// When the kart crossed the line into a lap that it has begun: somewhere between two samples.
float BeginOf(int lap, const std::vector<Recording::Sample>& samples, float lapLength) {
  // Some sample must have reached the lap, or `after` would be the end and could not be read. Play
  // asks for the lap of a sample that it has just found.
  auto after = std::ranges::find_if(samples, [&](const Recording::Sample& sample) { return sample.lap >= lap; });
  if (after == samples.begin()) return after->time;
  const Recording::Sample& before = *(after - 1);
  // With laps of 1000 m, lap 1 and samples at 985 m and 1005 m, the kart is 5 m of 20 m beyond the
  // line. For times 10 and 12 this gives 12 - 0.25 * 2 = 11.5.
  float beyond = after->distance - static_cast<float>(lap) * lapLength, moved = after->distance - before.distance;
  return Lerp(after->time, before.time, Clamp(beyond / Max(moved, 0.001f), 0.0f, 1.0f));
}

}  // namespace

void Recording::Keep(const World& world, std::span<const Event> events, bool all, float most, float longest) {
  if (!world.state.started || world.state.time > longest || world.Count() == 0) return;
  // The drives are chosen at the first step that gets here; `all` has no effect later. pending_
  // shares their index.
  if (drives.empty()) {
    for (int i = 0; i < world.Count(); ++i)
      if (all || i == world.desc.self) drives.push_back({static_cast<uint8_t>(i), {}, {}});
    pending_.resize(drives.size());
  }
  for (size_t d = 0; d < drives.size(); ++d) {
    Drive& drive = drives[d];
    Sample now = SampleOf(world, drive.kart);
    for (const Event& event : events)
      if (event.kart == drive.kart) drive.events.emplace_back(now.time, event);
    // The clock of a client may have been put back: nothing is kept until it has caught up.
    if (!drive.samples.empty() && now.time <= Latest(d).time) continue;
    if (drive.samples.empty()) {
      drive.samples.push_back(now);
      continue;
    }
    const Sample last = drive.samples.back();
    std::vector<Sample>& skipped = pending_[d];
    // What gets kept is the sample before `now`, while `now` becomes pending. If a new status
    // lasts, the next step differs from the kept sample again and keeps this one too, so both
    // sides of the change are stored.
    bool keep = ((now.status ^ last.status) & ~kTurnMask) != 0 || now.lap != last.lap || now.time - last.time > most;
    // More than 2.5 m since the step before is no driving but a change of place. Both of its ends
    // are kept, so that no curve is laid across it.
    bool jumped = !skipped.empty() && Length(now.pos - skipped.back().pos) > 2.5f;
    // The last sample has to be kept when the curve without it misses a place of the kart in between.
    for (size_t i = 0; i < skipped.size() && !keep && !jumped; ++i)
      keep =
          Length(Between(last, now, (skipped[i].time - last.time) / (now.time - last.time)) - skipped[i].pos) > kNear;
    if ((keep || jumped) && !skipped.empty()) {
      drive.samples.push_back(skipped.back());
      skipped.clear();
    }
    if (jumped)
      drive.samples.push_back(now);
    else
      skipped.push_back(now);
  }
}

const Recording::Sample& Recording::Latest(size_t drive) const {
  // Needs a drive with at least one kept sample; Keep tests for that first. pending_ is empty
  // after the first sample and after a jump.
  return pending_[drive].empty() ? drives[drive].samples.back() : pending_[drive].back();
}

std::vector<uint8_t> Recording::Write() const {
  // Of a recording that is too long only every second, third, … sample is written, in all drives alike.
  size_t total = 64;
  for (const Drive& drive : drives) total += (drive.samples.size() + 1) * kSampleSize + drive.events.size() * 40 + 16;
  // An estimate below 900000 bytes gives 1, which keeps all samples; 2000000 gives 3. The buffer
  // still has the unthinned size and is cut at the end.
  size_t keep = total / kMostBytes + 1;
  std::vector<uint8_t> bytes(total);
  Out out(bytes.data(), bytes.size());
  out.Put(kMagic).Put(static_cast<uint8_t>(drives.size()));
  for (size_t d = 0; d < drives.size(); ++d) {
    const Drive& drive = drives[d];
    std::vector<const Sample*> samples;
    for (size_t i = 0; i < drive.samples.size(); ++i)
      if (i % keep == 0 || i + 1 == drive.samples.size()) samples.push_back(&drive.samples[i]);
    // The newest pending sample ends the drive where the kart is now. A recording filled by Read
    // has drives but no pending lists, hence the test of the size.
    if (d < pending_.size() && !pending_[d].empty()) samples.push_back(&pending_[d].back());
    out.Put(drive.kart).Put(static_cast<int32_t>(samples.size()));
    for (const Sample* s : samples)
      out.Put(s->time)
          .Put(s->pos)
          .Put(s->rot)
          .Put(s->speed)
          .Put(s->distance)
          .Put(s->jump)
          .Put(s->yaw)
          .Put(s->status)
          .Put(s->word)
          .Put(s->lap);
    out.Put(static_cast<int32_t>(drive.events.size()));
    for (auto& [time, event] : drive.events)
      out.Put(time).Put(event.type).Put(event.size).PutBytes(event.data, event.size);
  }
  bytes.resize(out.Size());
  return bytes;
}

static bool IsSane(const Recording::Sample& s, const Track& track) {
  // The comparisons are false for NaN, so such floats are refused as well. The lower bound of the
  // time is checked in Read.
  return s.time < 1e5f && track.Reaches(s.pos) &&
         Abs(s.rot.x * s.rot.x + s.rot.y * s.rot.y + s.rot.z * s.rot.z + s.rot.w * s.rot.w - 1) < 0.1f &&
         Abs(s.speed) < kTopSpeed && Abs(s.distance) < 1e7f && Abs(s.jump) < 1000 && Abs(s.yaw) < 1000 && s.lap >= 0 &&
         s.lap <= MAX_LAP_NUM;
}

bool Recording::Read(const std::vector<uint8_t>& bytes, const Track& track, std::string& problem) {
  In in(bytes.data(), bytes.size());
  drives.clear();
  if (in.Take<uint32_t>() != kMagic) return problem = "no recording", false;
  // 9 bytes are the least that a drive takes: 1 for its kart and 4 for each of its two counts.
  drives.resize(in.TakeCount<uint8_t>(9, MAX_KART_CNT));
  for (Drive& drive : drives) {
    drive.kart = in.Take<uint8_t>();
    drive.samples.resize(in.TakeCount<int32_t>(kSampleSize));
    float before = -1;
    for (Sample& s : drive.samples) {
      s.time = in.Take<float>(), s.pos = in.TakeV3(), s.rot = in.TakeQ4(), s.speed = in.Take<float>(),
      s.distance = in.Take<float>();
      s.jump = in.Take<float>(), s.yaw = in.Take<float>(), s.status = in.Take<uint32_t>(), s.word = in.Take<uint32_t>(),
      s.lap = in.Take<int16_t>();
      // Play searches the samples by time, so they may not go backwards. Equal times are allowed;
      // Play handles a span of 0.
      if (s.time < before || !IsSane(s, track)) in.Fail();
      before = s.time;
    }
    drive.events.resize(in.TakeCount<int32_t>(9));
    for (auto& [time, event] : drive.events) {
      time = in.Take<float>(), event.type = in.Take<VisEvtType>(), event.size = in.Take<uint8_t>();
      if (event.size > sizeof event.data) in.Fail();
      // After a failure no bytes are taken, so an event with too large a size cannot write past
      // the end of its data.
      auto data = in.TakeBytes(in.Ok() ? event.size : 0);
      std::copy(data.begin(), data.end(), event.data);
      event.kart = static_cast<int8_t>(drive.kart);
      if (!event.IsWhole()) in.Fail();
    }
  }
  // Bytes left over at the end also count as damage.
  if (in.Ok() && in.Left() == 0) return true;
  drives.clear();
  return problem = "damaged recording", false;
}

bool Recording::Play(World& world, int index, size_t which, float from, float time) const {
  if (which >= drives.size() || drives[which].samples.empty()) return false;
  const Drive& drive = drives[which];
  Kart& kart = world.state.karts[index];
  // `b` is the first sample later than `time`, and `a` the one before it. Outside the drive both
  // are the same sample, so the span is 0 and the kart stands at that end.
  auto after = std::upper_bound(drive.samples.begin(), drive.samples.end(), time,
                                [](float t, const Sample& sample) { return t < sample.time; });
  const Sample& b = after == drive.samples.end() ? drive.samples.back() : *after;
  const Sample& a = after == drive.samples.begin() ? b : *(after - 1);
  float span = b.time - a.time, t = span > 0 ? Clamp((time - a.time) / span, 0.0f, 1.0f) : 1;
  // At 20 m/s and a span of 0.5 s, more than 22 m counts as a jump. The kart then waits at `a`
  // until the time of `b`, instead of sliding across.
  bool jumped = Length(b.pos - a.pos) > Max(Abs(a.speed), Abs(b.speed)) * span * 2 + 2;
  V3 before = kart.pos;
  kart.pos = jumped ? a.pos : Between(a, b, t);
  Q4 rot = Slerp(a.rot, b.rot, t);
  kart.heading = Forward(rot), kart.up = Up(rot);
  kart.speed = Lerp(a.speed, b.speed, t);
  V3 moved = kart.pos - before;
  // A move of 5 m or more within one call says nothing about the direction of driving, so the nose
  // is used.
  kart.motion = Length(moved) < 5 ? Normal(moved, kart.heading) : kart.heading;
  kart.velocity = kart.motion * kart.speed;
  kart.distance = Lerp(a.distance, b.distance, t);
  kart.visualYaw = Lerp(a.yaw, b.yaw, t);
  // Has to come before kart.lap is overwritten below. The finish time is then taken from the
  // lapStart that is set here.
  if (a.lap > kart.lap) {
    float crossed = BeginOf(a.lap, drive.samples, world.LapLength());
    kart.lastLap = crossed - kart.lapStart;
    kart.lapStart = crossed;
  }
  if (a.lap >= world.desc.laps && !kart.finished) kart.finished = true, kart.finishTime = kart.lapStart;
  kart.raceTime = time;
  kart.lap = a.lap, kart.applied = a.word;
  kart.grounded = !(a.status & KS_JUMP);
  kart.flight = a.status & KS_LONGJUMP ? 1 : 0;
  kart.drift = static_cast<int8_t>((a.status & kTurnMask) == TS_DRIFT_LEFT    ? -1
                                   : (a.status & kTurnMask) == TS_DRIFT_RIGHT ? 1
                                                                              : 0);
  kart.blue = a.status & KS_DRIFT_BOOST_READY_1, kart.red = a.status & KS_DRIFT_BOOST_READY_2;
  kart.steer = SteerOf(a.word);
  // Who boosts at the start does not do so while he waits for it.
  kart.pushes[0].left = world.state.started && a.status & (KS_NITRO | KS_DRIFT_NITRO) ? 0.1f : 0;
  kart.pushes[0].kind = a.status & KS_DRIFT_NITRO ? NT_BlueFire : NT_Skill;
  world.track.Follow(kart.place, kart.pos);
  // The height is tested while it still comes from Follow; the recorded height replaces it only
  // afterwards.
  if (Abs(kart.place.height) > 6) kart.place = world.track.Find(kart.pos);
  kart.place.height = Lerp(a.jump, b.jump, t);
  kart.along = world.track.Along(kart.place);
  // The window leaves out `from` and includes `time`: an event at 1.02 is told by the call from
  // 1.00 to 1.02, and not again by the one that starts at 1.02.
  for (auto& [when, event] : drive.events)
    if (when > from && when <= time) {
      Event again = event;
      // The drive may be shown by a kart with another number than the one that drove it.
      again.kart = static_cast<int8_t>(index);
      world.events.push_back(again);
    }
  return time < drive.samples.back().time;
}

}  // namespace sim
