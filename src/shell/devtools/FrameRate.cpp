/*
 * Counts frames until an interval has passed, writes the rate and begins again. ShowFPS adds up
 * the frame times of the game clock and writes to a text it was given, while ShowFps compares
 * readings of the real-time clock and makes its own text at the first result.
 */
#include "devtools/FrameRate.h"

#include "core/TextFormat.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "race/SceneControl.h"

using namespace engine;

void ShowFPS::Start() {
  timeleft = updateInterval;
  // Update uses the text without a check, so it must not run without one.
  if (!fpsText) SetEnabled(false);
}

void ShowFPS::Update() {
  timeleft -= Time::deltaTime;
  ++frames;
  ++totalframes;
  totalTime += Time::deltaTime;
  if (timeleft > 0) return;
  float loading = SceneControl::loadingEndTimeStamp - SceneControl::loadingStartTimeStamp;
  // The first rate divides by the nominal interval, the average by the time really summed. Both
  // are cut to whole numbers, so 59.9 shows as 59.
  fpsText->SetText(Format("FPS:{0}  AVG:{1}  LD:{2}", static_cast<int>(frames / updateInterval),
                          static_cast<int>(totalframes / totalTime), loading));
  timeleft = updateInterval;
  frames = 0;
}

void ShowFps::Start() {
  lastInterval = Time::RealtimeSinceStartup();
  frames = 0;
}

void ShowFps::Update() {
  ++frames;
  double now = Time::RealtimeSinceStartup();
  if (now <= lastInterval + updateInterval) return;
  if (!gui) CreateDisplay();
  // Uses the time that really passed: 61 frames in 1.02 s give 59.80 FPS and 16.7 ms.
  double fps = frames / (now - lastInterval);
  gui->SetText(Format("{0:f1}ms {1:f2}FPS", 1000 / std::max(fps, 0.00001), fps));
  frames = 0;
  lastInterval = now;
}

void ShowFps::CreateDisplay() {
  SceneObject* display = SceneObject::Create("FPS Display", nullptr, true);
  auto* canvas = display->AddComponent<Canvas>();
  canvas->referenceResolution = Screen::Size();
  canvas->takesTouches = false;
  SceneObject* line = SceneObject::Create("Text", &display->GetTransform(), true);
  RectTransform& place = *line->GetRect();
  // Anchored at the lower left with the pivot at the text's top left, the line spans heights 25 to
  // 55 above the screen's bottom.
  place.SetAnchorMin({0, 0});
  place.SetAnchorMax({0, 0});
  place.SetPivot({0, 1});
  place.SetAnchoredPosition({5, 55});
  place.SetSizeDelta({300, 30});
  gui = line->AddComponent<Text>();
  gui->alignment = TextAlign::UpperLeft;
  gui->fontSize = 18;
  gui->outlineWidth = 1;
}

void ShowFps::OnDisable() {
  // The text's parent is the canvas object, so the whole display goes.
  if (gui) DestroyNow(gui->Owner().Parent());
}

static const Description kFrameRateTypes([] {
  Describe<ShowFPS>("ShowFPS", "Component")
      .Field("updateInterval", &ShowFPS::updateInterval)
      .Field("fpsText", &ShowFPS::fpsText);
  Describe<ShowFps>("ShowFps", "Component").Field("updateInterval", &ShowFps::updateInterval);
});
