// The developers' console: groups of commands that the scripts define, drawn in four columns. It collects the values of
// a command's parameters, checks them and hands them to the command's script function.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/StringUtils.h"
#include "engine/SceneObject.h"

enum class ParamType { PT_Check, PT_Int, PT_Float, PT_String, PT_Select };

struct CmdParam {
  std::string Name;  // what the script calls it
  std::string Desc;
  ParamType Type = ParamType::PT_Check;
  std::string Value;   // "true" or "false" of a check, a key of ParamEx of a choice
  bool Hide = false;   // not shown, but still checked and passed on
  StringDict ParamEx;  // the choices, and the value that the script gets for each
};

struct GMCmd {
  std::string Name, Desc;
  engine::Function Func;  // (name, {parameter = value})
  std::vector<std::shared_ptr<CmdParam>> Params;

  bool HasVisibleParams() const;
};

class GMHelper;

struct GMCmdGroup {
  std::string Name;
  std::vector<std::shared_ptr<GMCmd>> Cmds;

  static inline std::vector<std::shared_ptr<GMCmdGroup>> Groups;
  static inline engine::Ref<GMHelper> GM;
  static inline bool Enable = true;  // for the scripts

  static void SelectGroup(int index);
  static void ChangeCmdDesc(const std::string& groupName, const std::string& cmdName, const std::string& desc);
};

class GMHelper : public engine::Component {
 public:
  engine::Event<bool> OnGMPanelActive;  // called with false when the console closes
  std::shared_ptr<GMCmdGroup> currSelectGroup;
  std::shared_ptr<GMCmd> currSelectCMD;
  std::shared_ptr<CmdParam> currSelectParam;  // the parameter whose choices are shown
  std::string errorMsg;

  void SelectGroup(const std::shared_ptr<GMCmdGroup>& group);
  void SelectCmd(int index);
  // Executes the command with the present values. Throws when they cannot be passed on.
  void ExeCmd(const GMCmd& cmd);
  // Checks the values, executes the selected command, and reports the result.
  void Confirm();
  void Cancel();
  void Destroy();
  // Places the four columns.
  void InitRect();

  void Awake() override;
  void OnPanel() override;

 private:
  void DrawGroups();
  void DrawCommands();
  void DrawParams();
  void DrawParam(const std::shared_ptr<CmdParam>& param, engine::Rect label, engine::Rect input);
  void DrawChoices();

  engine::Rect btnListRect, groupPanelRect, cmdPanelRect, paramExPanelRect;
  float scrollPos = 0, paramExScrollPos = 0;
};
