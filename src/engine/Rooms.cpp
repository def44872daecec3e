/*
 * Joins the engine's parts into one program. RegisterEngineTypes runs the describing function of
 * each part, and StartRooms hands the work that recurs in a frame to Frame, each piece under a
 * named step. Neither does any of that work itself.
 */
#include "engine/Rooms.h"

#include "engine/Animator.h"
#include "engine/Camera.h"
#include "engine/Collider.h"
#include "engine/FilmPlayer.h"
#include "engine/Frame.h"
#include "engine/Input.h"
#include "engine/KernelTypes.h"
#include "engine/Panels.h"
#include "engine/Particles.h"
#include "engine/Renderer.h"
#include "engine/Ribbons.h"
#include "engine/Rigidbody.h"
#include "engine/Sound.h"
#include "engine/Surfaces.h"
#include "engine/Tween.h"
#include "engine/Ui.h"
#include "engine/Window.h"

namespace engine {

void RegisterEngineTypes() {
  RegisterKernelTypes();
  DescribeTextures();
  DescribeMeshes();
  DescribeMaterials();
  DescribeCameras();
  DescribeRenderers();
  DescribeParticles();
  DescribeRibbons();
  DescribeSurfaces();
  DescribeCurves();
  DescribeClips();
  DescribeAnimators();
  DescribeColliders();
  DescribeBodies();
  DescribeUi();
  DescribeEventSystem();
  DescribeSounds();
  DescribeFilms();
}

// Window events are pumped before Input::NextFrame, and the pointer is processed after both. In
// the Draw step canvases are brought up to date before Window::Draw. Routines are not added here,
// as Frame calls RoutineRunner itself.
void StartRooms() {
  using frame::Step;
  frame::AddStep(Step::Input, &Window::PumpEvents);
  frame::AddStep(Step::Input, &Input::NextFrame);
  frame::AddStep(Step::Pointer, &EventSystem::Process);
  frame::AddStep(Step::Physics, &Collider::StepAll);
  frame::AddStep(Step::Tweens, &StepTweens);
  frame::AddStep(Step::Animators, &Animator::StepAll);
  frame::AddStep(Step::Draw, &Canvas::UpdateAll);
  frame::AddStep(Step::Draw, &Sound::Update);
  frame::AddStep(Step::Draw, &Window::Draw);
  frame::AddStep(Step::Panels, &panel::NextFrame);
}

}  // namespace engine
