// Panels that code drives. Each says what it consists of and how it stands to the others; showing it loads the content,
// builds it when a frame has time for that, and hangs it below the root that UguiManager::CreatePanelInfo gives.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "content/UIBundle.h"
#include "core/Task.h"
#include "engine/Ui.h"
#include "ui/ScreenShot.h"
#include "ui/UIResPool.h"

namespace mygui {

enum class ShowMode { Normal, Modal, ModalEffect, Effect };
// What a shown panel hides behind it.
enum class HideFlag { None, HideUI, HideScene, HideAll };
enum class BackgroundMode { None, SolidColor, Texture, Screenshot };
enum class ShowEffect {
  None = 0,
  Alpha = 2,
  Slide = 4,
  GirlTipPanel = Alpha | Slide,
  CommonMessagePanel = Alpha | Slide,
  TopMenuPanel = Alpha,
  RightMenuPanel = Alpha,
  TipsPanel = Alpha | Slide
};
// The usual places, from the back to the front.
struct PanelDepth {
  enum : int {
    Background = 0,
    HeadInfo = 800,
    FightText = 900,
    BossTalk = 1200,
    MainUI_SkillBar = 2490,
    MainUI_TouchBar = 2491,
    MainUIDefault = 2500,
    MainUI_Float = 2501,
    VersionLow = 2550,
    FlyIcon = 2600,
    NpcDialog = 2700,
    Scenario = 2800,
    Normal = 3000,
    Float = 4000,
    Alert = 5000,
    Effect = 5100,
    Guide = 5200,
    BehaviourLeave = 6000,
    Screenshot = 6600,
    Delay = 6700,
    BigLoading = 7000,
    Disconnect = 7100,
    VersionHigh = 7500,
    SysAlert = 8000
  };
};

// For roots that a camera of their own shows.
struct UIDefs {
  static constexpr int CAMERA_DEPTH_100 = 100;
  static constexpr float CAMERA_NEAR = 10, CAMERA_FAR = 3000, CAMERA_SIZE = 1, PANEL_DISTANCE = 100;
  static constexpr int PD_BACKGROUND_0 = PanelDepth::Background, PD_NORMAL_3000 = PanelDepth::Normal,
                       PD_ALERT_5000 = PanelDepth::Alert, PD_BIGLOADING_7000 = PanelDepth::BigLoading,
                       PD_SYS_ALERT_8000 = PanelDepth::SysAlert;
};

struct PanelInfo;

// What the giver of roots may ask of a panel.
struct IPanel {
  virtual ~IPanel() = default;
  virtual PanelInfo* info() const = 0;
  virtual int depth() const = 0;
  virtual int thickness() const = 0;
  virtual bool ignore_hide_ui() const = 0;
  virtual bool mouseEnabled() const = 0;
  virtual ShowMode showMode() const = 0;
  virtual HideFlag hideFlag() const = 0;
  virtual float hideAlpha() const = 0;
  virtual float selfAlpha() const = 0;
  virtual void OnClickBelow(const std::string& btn_id) = 0;
  virtual bool OnPressBack() = 0;
};
struct IShow {
  virtual ~IShow() = default;
  virtual void Show() = 0;
  virtual void Hide() = 0;
  virtual bool IsShow() const = 0;
};
struct IPanelEx : IPanel, IShow {};

// The root of one panel. Its giver ends what it has made for it with the last reference.
struct PanelInfo {
  engine::Ref<engine::SceneObject> go;
  engine::Ref<engine::RectTransform> rt;  // the content hangs here
  engine::Ref<engine::Canvas> canvas;     // takes touches while the panel does
  engine::Ref<engine::CanvasGroup> group;
  IPanel* panel = nullptr;
};

// Made with std::make_shared. While it is shown it lives by itself.
class MyPanel : public IPanelEx, public std::enable_shared_from_this<MyPanel> {
 public:
  using Routine = engine::Routine;
  static constexpr float SHOW_EFFECT_DURATION = 0.2f;
  static constexpr engine::Color DEF_SOLID_COLOR{0, 0, 0, 0.68f}, DEF_SCREEN_SHOT_COLOR{0.5f, 0.5f, 0.5f, 1};

  // The content is the bundle "ui_<file name>", or with `use_local_res` a template of the game; without a name it is an
  // empty object.
  MyPanel(const std::string& res_name, bool use_local_res, int depth);
  ~MyPanel() override { StopTasks(); }
  virtual std::string ClassName() const = 0;

  // ---- showing and hiding ----
  // One that is shown is hidden first.
  void Show() override;
  void Show(bool bShow) { bShow ? Show() : Hide(); }
  // Content of a bundle is not built before.
  void DelayShow(float delay_time);
  void Hide() override;
  // Hides a panel without effect. One with an effect stays, and only stops what it does.
  void PlayHide();
  void PlayHide(ShowEffect effect);
  bool IsShow() const override { return _show; }
  bool OnPressBack() override;
  void OnClickBelow(const std::string& btn_id) override;
  void StopTasks();
  static void HideByLeaveScene();

  static inline engine::Event<MyPanel&> OnStartShowEvent, OnStartPlayHideEvent, OnStartHideEvent;
  static inline engine::Event<> OnEffectEndEvent;
  // Raised with the next hiding, and forgotten.
  engine::Event<>& OnHideEvent() { return *_on_hide; }

  // ---- how it stands to others ----
  PanelInfo* info() const override { return _info.get(); }
  int depth() const override { return _depth; }
  int thickness() const override { return _thickness; }
  bool ignore_hide_ui() const override { return _ignore_hide_ui; }
  bool mouseEnabled() const override { return _mouse_enabled; }
  ShowMode showMode() const override { return _show_mode; }
  HideFlag hideFlag() const override { return _hide_flag; }
  float hideAlpha() const override { return _hide_alpha; }
  float selfAlpha() const override { return _self_alpha; }
  ShowEffect showEffect() const { return _show_effect; }
  bool hide_when_leave_scene() const { return _hide_when_leave_scene; }

  void SetDepth(int value) { _depth = value; }
  void ChangeDepth(int value);  // and moves it there
  void SetIgnoreHideUi(bool value);
  void SetMouseEnabled(bool value);
  void SetHideAlpha(float value);
  void SetSelfAlpha(float value);
  void SetHideWhenLeaveScene(bool value) { _hide_when_leave_scene = value; }

  // ---- looks ----
  void SetBackColor(engine::Color c);
  engine::Color GetBackScreenColor() const;
  Routine ChangeAlpha(float a1, float a2, float duration, bool use_real_time, bool self_alpha, bool hide_alpha);

  // These have no effect.
  void PlayShowEffect(bool is_show, ShowEffect effect) {}
  void InitBackground() {}
  void Debug_OnClick(const std::string& id) {}
  bool Debug_Click(const std::string& id) { return false; }

  static void CollectResUse(resource::ResUseMap& map);
  void CollectResUse(resource::ResUseInfo& info) const;

 protected:
  Routine _PlayShowEffect(bool is_show, ShowEffect effect);
  Routine _ShowEffect_Alpha(bool is_show);
  Routine _ShowEffect_Slide(bool is_show);

  std::string _res_name;
  bool _use_local_res;
  int _depth, _thickness = 1;
  bool _mouse_enabled = true, _hide_when_leave_scene = true, _ignore_hide_ui = false;
  bool _hide_when_click_outside = false, _hide_when_click_below = false;
  std::string _hide_when_click_below_ignore_btn_id;
  BackgroundMode _background_mode = BackgroundMode::None;
  std::optional<engine::Color> _background_color;
  std::string _background_res_id = "bg_normal";
  ShowMode _show_mode = ShowMode::Normal;
  HideFlag _hide_flag = HideFlag::None;
  ShowEffect _show_effect = ShowEffect::None;
  bool _effect_use_real_time = false;
  bool _is_fastest = false;  // builds the content in the next frame, even if that frame has no time left
  bool _is_debug = false;
  std::unique_ptr<Screenshot> _back_screen;
  engine::Ref<engine::Graphic> _back_img;
  engine::Ref<engine::SceneObject> _go;  // the content

 private:
  Routine _Show();
  void _ShowCleanup();
  std::string ContentName() const;
  engine::SceneObject* MakeLocalContent() const;

  float _hide_alpha = 0, _self_alpha = 1;
  bool _show = false;
  float _time_can_show = 0;
  std::shared_ptr<Task> _task;
  std::shared_ptr<resource::UIBundle> _bundle;
  std::shared_ptr<UIResPack> _res_pack;
  std::shared_ptr<PanelInfo> _info;
  std::unique_ptr<engine::Event<>> _on_hide = std::make_unique<engine::Event<>>();
  static inline std::vector<std::shared_ptr<MyPanel>> _show_panel_list;  // in the order in which they were shown
};

}  // namespace mygui
