/*
 * Plays a list of steps as a routine that OnEnable starts. For each step Run switches the object's
 * visibility, starts its tween and sleeps for the seconds that DoAnimation returns. The step keeps
 * the tween's handle, so that SkipAnim can stop the routine and then finish what is still moving.
 * Disabling the component takes the same path, which leaves no tween handle behind for the next
 * run.
 */
#include "ui/MixAnimation.h"

#include "engine/Text.h"
#include "scripting/DTMgr.h"
#include "ui/UIHelper.h"

using namespace engine;

SceneObject* MixAnimNode::Obj() const { return UIHelper::ToGameObject(Node); }
void MixAnimNode::Repoint() { Node = Cloning::Counterpart(Node); }

// Acts only while the object is still in its initial state, so a second call changes nothing. Skip
// relies on this, as it also turns steps that Run has turned already.
void MixAnimNode::Turn() const {
  if (SceneObject* object = Obj(); object && object->ActiveSelf() == ShowOnInit) object->SetActive(!ShowOnInit);
}

void MixAnimNode::Skip() {
  // Emptying the handle first means that a second Skip finds no tween to end.
  if (auto running = std::exchange(tween, nullptr)) {
    running->loops = 1;  // a tween that loops for ever would never reach its end
    if (running->IsPlaying()) running->Kill(true);
  }
  Turn();
}

// The part of the node that a step moves. A step on the wrong kind of thing ends the run with an error.
template <class T>
static T& PartOf(const Ref<Object>& node) {
  if (T* part = ObjectAs<T>(node)) return *part;
  throw std::runtime_error("a step of an animation moves " + (node ? node->Name() : "nothing") +
                           ", which cannot do that");
}

// Types a text letter by letter. Markup in angle brackets takes no time.
static Tween::Handle TypeText(Text& text, float letterTime, float& wait) {
  // A copy, because the component's own text is emptied below and the tween needs the full string
  // until its end.
  std::string whole = text.text;
  size_t letters = ToUtf16(whole).size();
  wait = static_cast<float>(letters) * letterTime;
  text.SetText("");
  return StartTween(&text, wait, {},
                    [whole, letters, text = Ref<Text>(&text)](float t) {
                      // The text may be destroyed while the tween still runs.
                      if (!text) return;
                      // For "abcd" at 0.1 seconds a letter the tween lasts 0.4 seconds; halfway,
                      // shown is 2, the loop breaks at "c" and "ab" is displayed.
                      size_t shown = static_cast<size_t>(std::lround(static_cast<float>(letters) * t)), at = 0;
                      bool inTag = false;
                      for (size_t count = 0; at < whole.size(); ++at) {
                        // Set before the count and reset after it, so that neither bracket counts
                        // as a letter.
                        if (whole[at] == '<') inTag = true;
                        // Following bytes of a UTF-8 letter have the form 10xxxxxx. They are not
                        // counted, so the cut never falls inside a letter.
                        bool begins = (whole[at] & 0xc0) != 0x80;
                        // The loop breaks at the next visible letter, not right after the last one
                        // shown, so a closing tag that follows at once is still included.
                        if (begins && !inTag && count++ >= shown) break;
                        if (whole[at] == '>') inTag = false;
                      }
                      text->SetText(t >= 1 ? whole : whole.substr(0, at));
                    })
      ->SetEase(Ease::Linear);
}

// Starts the tween of the step, if its type has one, and returns how long Run has to wait before
// the next step.
float MixAnimNode::DoAnimation() {
  // With nothing to move, only a delay still takes its time.
  if (!Node) return Type == MixAnimType::Delay ? Time : 0;
  float wait = Time;
  Tween::Handle made;
  switch (Type) {
    // These have no tween: Turn has already switched the object, and what remains is the wait of
    // Time seconds.
    case MixAnimType::Enable:
    case MixAnimType::Disable:
    case MixAnimType::Delay: break;
    // Time is per letter here, so TypeText replaces wait with the length of the whole text.
    case MixAnimType::Text: made = TypeText(PartOf<Text>(Node), Time, wait); break;
    case MixAnimType::Alpha:
      made = LuaSystem::DTMgr::DoFade(&PartOf<Graphic>(Node), FromFloat, ToFloat, Time, 0);
      break;
    case MixAnimType::Scale:
      // Scale moves the fill of an image, just as FillAmount does. Without an image it merely
      // waits, whereas FillAmount throws in PartOf.
      if (!ObjectAs<Image>(Node)) break;
      [[fallthrough]];
    case MixAnimType::FillAmount: {
      Ref<Image> image = &PartOf<Image>(Node);
      // Set before the tween is made, which reads its starting value through the getter.
      image->SetFillAmount(FromFloat);
      made = TweenTo<float>(
          image, [image] { return image->fillAmount; }, [image](float value) { image->SetFillAmount(value); }, ToFloat,
          Time);
      break;
    }
    case MixAnimType::VectorScale: {
      Ref<Transform> node = UIHelper::ToTransform(Node);
      node->SetLocalScale(FromVector);
      made = TweenTo<Vector3>(
          node, [node] { return node->LocalScale(); }, [node](Vector3 value) { node->SetLocalScale(value); }, ToVector,
          Time);
      break;
    }
  }
  if (made) {
    if (Loop) made->Loops(-1);
    tween = made;
  }
  // Zero lets Run go on at once, since a loop without end could not be waited for.
  return Loop ? 0 : wait;
}

void MixAnimation::ResetAnimNode() {
  // The component's own object is left out: switching it off would disable this component as well.
  for (const MixAnimNode& node : AnimNodes)
    if (SceneObject* object = node.Obj(); object && object != &Owner()) object->SetActive(node.ShowOnInit);
}

void MixAnimation::OnEnable() { run_ = StartRoutine(Run()); }

Routine MixAnimation::Run() {
  playing_ = true;
  for (size_t i = 0; i < AnimNodes.size(); ++i) {
    // Comes before the animation, so that an object that starts hidden is active when its tween
    // begins.
    AnimNodes[i].Turn();
    float wait = AnimNodes[i].DoAnimation();
    // A step without a wait shares the frame with the next one. Waits of 0.5, 0 and 1 start the
    // steps at 0, 0.5 and 0.5 seconds, and the run ends at 1.5.
    if (wait > 0) co_yield Seconds(wait);
  }
  playing_ = false;
}

void MixAnimation::SkipAnim() {
  // The routine is stopped first, so that it cannot start a further step after the steps have been
  // skipped.
  if (auto running = std::exchange(run_, nullptr)) StopRoutine(running);
  // A stopped routine does not reach its own last line, so the flag is reset here.
  playing_ = false;
  for (size_t i = 0; i < AnimNodes.size(); ++i) AnimNodes[i].Skip();
}

static void DescribeMixAnimation() {
  using N = MixAnimNode;
  Describe<N>("MixAnimNode")
      .Field("Type", &N::Type)
      .Field("Node", &N::Node)
      .Field("ShowOnInit", &N::ShowOnInit)
      .Field("Time", &N::Time)
      .Field("Loop", &N::Loop)
      .Field("FromFloat", &N::FromFloat)
      .Field("ToFloat", &N::ToFloat)
      .Field("FromVector", &N::FromVector)
      .Field("ToVector", &N::ToVector)
      .Property("Obj", &N::Obj);
  DescribeEnum("MixAnimType")
      .Constant("Enable", MixAnimType::Enable)
      .Constant("Disable", MixAnimType::Disable)
      .Constant("Delay", MixAnimType::Delay)
      .Constant("Text", MixAnimType::Text)
      .Constant("Alpha", MixAnimType::Alpha)
      .Constant("Scale", MixAnimType::Scale)
      .Constant("VectorScale", MixAnimType::VectorScale)
      .Constant("FillAmount", MixAnimType::FillAmount);
  Describe<MixAnimation>("MixAnimation", "Component")
      .Field("AnimNodes", &MixAnimation::AnimNodes)
      .Property("Playing", &MixAnimation::Playing)
      .Operation("SkipAnim", &MixAnimation::SkipAnim)
      .Operation("ResetAnimNode", &MixAnimation::ResetAnimNode);
}
static const Description kMixAnimationTypes(&DescribeMixAnimation);
