/*
 * Draws the console from the present selection and acts on what is tapped. Choosing a group offers
 * its commands. A command without visible parameters runs as soon as it is chosen, while one with
 * them waits until its values are confirmed. The values are kept as text in the shared parameter
 * objects, are checked on confirmation, and reach the script function as one table. The list of
 * groups and the pointer to the console are static, so scripts can fill and steer them from
 * outside.
 */
#include "devtools/GMHelper.h"

#include <algorithm>
#include <stdexcept>

#include "core/TextFormat.h"
#include "engine/Console.h"
#include "engine/Panels.h"
#include "engine/Screen.h"
#include "engine/Types.h"
#include "scripting/LuaUtil.h"

using namespace engine;

// ---- commands ----

bool GMCmd::HasVisibleParams() const {
  return std::any_of(Params.begin(), Params.end(), [](auto& param) { return !param->Hide; });
}

// Does nothing without a console or with an index outside the list, unlike GMHelper::SelectCmd,
// which throws. Indices start at 0.
void GMCmdGroup::SelectGroup(int index) {
  if (GM && index >= 0 && index < static_cast<int>(Groups.size())) GM->SelectGroup(Groups[static_cast<size_t>(index)]);
}

// Returns the first item with exactly this name, or null. The list still owns it, so the pointer
// is good only while the item lives.
template <class T>
static T* FindNamed(const std::vector<std::shared_ptr<T>>& list, const std::string& name) {
  auto found = std::find_if(list.begin(), list.end(), [&](auto& item) { return item->Name == name; });
  return found == list.end() ? nullptr : found->get();
}

// An unknown group or command is ignored. The selected command is the same shared object, so its
// new text shows the next time it is drawn.
void GMCmdGroup::ChangeCmdDesc(const std::string& groupName, const std::string& cmdName, const std::string& desc) {
  GMCmdGroup* group = FindNamed(Groups, groupName);
  if (GMCmd* cmd = group ? FindNamed(group->Cmds, cmdName) : nullptr) cmd->Desc = desc;
}

// Checks a value. The text says what is wrong; it is empty when the value is valid.
static std::string CheckValue(const CmdParam& param) {
  // Only numbers are checked here. A choice is checked later, when ValueForScript looks it up.
  if (param.Type == ParamType::PT_Int && !StringUtils::ParseInt(param.Value))
    return Format("参数 {0}的值{1} 格式不对, 请输入整数", param.Name, param.Value);
  if (param.Type == ParamType::PT_Float && !StringUtils::ParseDouble(param.Value))
    return Format("参数 {0}的值{1} 格式不对, 请输入整数或者小数", param.Name, param.Value);
  return {};
}

// For a choice, turns the key shown to the user into the value meant for the script: with ParamEx
// {"Fast" = "2"}, the value "Fast" yields "2". Text that is no key throws, and so does an empty
// value unless there is an empty key.
static const std::string& ValueForScript(const CmdParam& param) {
  if (param.Type != ParamType::PT_Select) return param.Value;
  auto chosen = param.ParamEx.find(param.Value);
  if (chosen == param.ParamEx.end())
    throw std::invalid_argument("\"" + param.Value + "\" is no choice of " + param.Name);
  return chosen->second;
}

// Gathers all values before the call, so a bad choice or a name used twice throws before the
// script has done anything. Hidden parameters are included, and numbers are passed as text. A
// command without a function is skipped silently.
void GMHelper::ExeCmd(const GMCmd& cmd) {
  if (!cmd.Func) return;
  StringDict values;
  for (const auto& param : cmd.Params)
    if (!values.emplace(param->Name, ValueForScript(*param)).second)
      throw std::invalid_argument(cmd.Name + " has two parameters " + param->Name);
  cmd.Func(cmd.Name, ValueTraits<StringDict>::To(values));
}

// Stops at the first invalid value and leaves its message on show. The loop also empties errorMsg
// when a value is valid, so an old message does not linger.
void GMHelper::Confirm() {
  auto cmd = currSelectCMD;  // a copy, because the command may select another one
  if (!cmd) return;
  for (const auto& param : cmd->Params)
    if (errorMsg = CheckValue(*param); !errorMsg.empty()) return;
  errorMsg = Format("GM指令：　{0}　已经执行！！！", cmd->Desc);  // first, because the command may say something else
  // A failure replaces the message of success written above. Only exceptions derived from
  // std::exception are caught.
  try {
    ExeCmd(*cmd);
  } catch (const std::exception& problem) {
    errorMsg = problem.what();
    console::CaughtException(cmd->Name);
  }
}

// Keeps the group, so its commands stay on show. Values already entered stay in their parameters
// and appear again when the command is next chosen.
void GMHelper::Cancel() {
  currSelectCMD = nullptr;
  currSelectParam = nullptr;
  errorMsg.clear();
}

// Choosing the present group again changes nothing, so the scroll position and the command are
// kept. A new group drops both, since the command and its open choice belong to the old one.
void GMHelper::SelectGroup(const std::shared_ptr<GMCmdGroup>& group) {
  if (group == currSelectGroup) return;
  currSelectGroup = group;
  scrollPos = paramExScrollPos = 0;
  currSelectCMD = nullptr;
  currSelectParam = nullptr;
}

// An index outside the group throws from at(); a negative one does too, because it becomes a huge
// unsigned number. Exceptions from a command that runs at once reach the caller, as only Confirm
// catches them.
void GMHelper::SelectCmd(int index) {
  if (!currSelectGroup) throw std::logic_error("no group of commands is chosen");
  currSelectCMD = currSelectGroup->Cmds.at(static_cast<size_t>(index));
  currSelectParam = nullptr;
  errorMsg.clear();  // the message belonged to the command before
  // The local copy keeps the command alive while it runs, even if its script selects another.
  if (auto cmd = currSelectCMD; !cmd->HasVisibleParams()) ExeCmd(*cmd);
}

// ---- coming and going ----

void GMHelper::Awake() {
  // Set before the script's Awake is called, so that the script can already reach the console
  // through GM. A first group is selected only if one has been defined by now.
  GMCmdGroup::GM = this;
  InitRect();
  if (!GMCmdGroup::Groups.empty()) SelectGroup(GMCmdGroup::Groups.front());
  LuaSystem::LuaUtil::CallMethod("GMManager", "Awake");
}

// Clears GM first, so listeners to the event no longer find this console there. The close button
// in DrawGroups raises the same event but only disables the component and leaves GM set.
void GMHelper::Destroy() {
  GMCmdGroup::GM = nullptr;
  OnGMPanelActive.Raise(false);
}

// Columns are 2 apart: the third starts at 304 and is 250 wide, so the fourth starts at 556. The
// screen height is read only here, so a change of it needs another call.
void GMHelper::InitRect() {
  auto height = static_cast<float>(Screen::height);
  btnListRect = {0, 0, 150, height};
  groupPanelRect = {152, 0, 150, height};
  cmdPanelRect = {304, 0, 250, height};
  paramExPanelRect = {556, 0, 250, height};
}

// ---- the four columns ----

namespace {
// A pitch of 60 leaves 10 between buttons that are 50 high.
constexpr float kButton = 50, kPitch = 60, kTitle = 20, kRow = 30;

// Draws a titled column of buttons. Returns the index of the one that was tapped, else -1.
template <class TextOf>
int ButtonList(Rect column, const std::string& title, size_t count, float& scrolled, TextOf textOf) {
  panel::Box(column, title);
  float height = kPitch * static_cast<float>(count);
  // Buttons are placed relative to the sheet, which has to exist until the loop is done. Five
  // buttons make it 300 high, and the third stands at 120.
  panel::Scroll sheet({column.x, column.y + kTitle, column.width, column.height - kTitle}, height, scrolled);
  // The loop does not stop at a tap, so the remaining buttons are still drawn in this pass.
  int tapped = -1;
  for (size_t i = 0; i < count; ++i)
    if (panel::Button({0, kPitch * static_cast<float>(i), column.width, kButton}, textOf(i)))
      tapped = static_cast<int>(i);
  return tapped;
}
}  // namespace

// The selection is tested again before each column, because drawing the one before may have
// changed it. After a tap on another group, for example, the old command's parameters are no
// longer drawn.
void GMHelper::OnPanel() {
  DrawGroups();
  if (currSelectGroup) DrawCommands();
  if (currSelectCMD && currSelectCMD->HasVisibleParams()) DrawParams();
  if (currSelectCMD && currSelectParam) DrawChoices();
}

void GMHelper::DrawGroups() {
  Rect place{btnListRect.x, btnListRect.y, btnListRect.width, kButton};
  if (panel::Button(place, "关闭GM面板")) {
    SetEnabled(false);
    OnGMPanelActive.Raise(false);
  }
  place.y += kButton + 20;
  // Goes through a copy, so that a change to the static list cannot upset the loop.
  auto groups = GMCmdGroup::Groups;
  for (const auto& group : groups) {
    if (panel::Button(place, group->Name)) SelectGroup(group);
    place.y += kPitch;
  }
}

void GMHelper::DrawCommands() {
  const auto& cmds = currSelectGroup->Cmds;
  int tapped = ButtonList(groupPanelRect, currSelectGroup->Name, cmds.size(), scrollPos,
                          [&](size_t i) { return cmds[i]->Desc; });
  // Comes after the drawing, because the command may run at once and change the group that `cmds`
  // refers to.
  if (tapped >= 0) SelectCmd(tapped);
}

// Labels take the left half and inputs the right, in rows of 30. Hidden parameters take up no row.
// In a column 250 wide, the two buttons below are 100 each with 50 between them.
void GMHelper::DrawParams() {
  const Rect& column = cmdPanelRect;
  panel::Box(column, currSelectCMD->Desc);
  float y = column.y + kTitle, half = column.width / 2;
  auto params = currSelectCMD->Params;
  for (const auto& param : params) {
    if (param->Hide) continue;
    DrawParam(param, {column.x, y + 6, half, kRow - 6}, {column.x + half, y + 2, half - 4, kRow - 4});
    y += kRow;
  }
  constexpr float kGap = 50;
  float width = (column.width - kGap) / 2;
  bool confirmed = panel::Button({column.x, y, width, kButton}, "确认");
  bool canceled = panel::Button({column.x + width + kGap, y, width, kButton}, "取消");
  y += kButton + 20;
  panel::Label({column.x, y, column.width, column.YMax() - y}, errorMsg);
  // The taps take effect only after everything is drawn, since both calls can change the selection
  // and the message.
  if (confirmed) Confirm();
  if (canceled) Cancel();
}

// A check is rewritten at each drawing, so any value other than "true", even an empty one, becomes
// "false". Numbers and text are edited in place. A choice shows its key on a button that opens the
// fourth column.
void GMHelper::DrawParam(const std::shared_ptr<CmdParam>& param, Rect label, Rect input) {
  panel::Label(label, param->Desc);
  if (param->Type == ParamType::PT_Check)
    param->Value = panel::Toggle(input, param->Value == "true") ? "true" : "false";
  else if (param->Type != ParamType::PT_Select)
    panel::Field(input, param->Value);
  else if (panel::Button(input, param->Value))
    currSelectParam = param;
}

// Lists the keys of ParamEx, and the index of the tapped one leads back to its key. The key itself
// is stored, and ValueForScript translates it when the command runs. Clearing currSelectParam
// closes the column.
void GMHelper::DrawChoices() {
  std::vector<std::string> keys;
  for (const auto& [key, value] : currSelectParam->ParamEx) keys.push_back(key);
  int tapped = ButtonList(paramExPanelRect, currSelectParam->Desc, keys.size(), paramExScrollPos,
                          [&](size_t i) { return keys[i]; });
  if (tapped < 0) return;
  currSelectParam->Value = keys[static_cast<size_t>(tapped)];
  currSelectParam = nullptr;
}

static const Description kConsoleTypes([] {
  DescribeEnum("ParamType")
      .Constant("PT_Check", ParamType::PT_Check)
      .Constant("PT_Int", ParamType::PT_Int)
      .Constant("PT_Float", ParamType::PT_Float)
      .Constant("PT_String", ParamType::PT_String)
      .Constant("PT_Select", ParamType::PT_Select);
  // Parameters, commands and groups get constructors here because the scripts create them.
  Describe<CmdParam>("CmdParam")
      .Constructor<>()
      .Field("Name", &CmdParam::Name)
      .Field("Desc", &CmdParam::Desc)
      .Field("Type", &CmdParam::Type)
      .Field("Value", &CmdParam::Value)
      .Field("Hide", &CmdParam::Hide)
      .Field("ParamEx", &CmdParam::ParamEx);
  Describe<GMCmd>("GMCmd")
      .Constructor<>()
      .Field("Name", &GMCmd::Name)
      .Field("Desc", &GMCmd::Desc)
      .Field("Func", &GMCmd::Func)
      .Field("Params", &GMCmd::Params);
  Describe<GMCmdGroup>("GMCmdGroup")
      .Constructor<>()
      .Field("Name", &GMCmdGroup::Name)
      .Field("Cmds", &GMCmdGroup::Cmds)
      .StaticField("Groups", &GMCmdGroup::Groups)
      .StaticField("GM", &GMCmdGroup::GM)
      .StaticField("Enable", &GMCmdGroup::Enable)
      .Static("SelectGroup", &GMCmdGroup::SelectGroup)
      .Static("ChangeCmdDesc", &GMCmdGroup::ChangeCmdDesc);
  // Groups is the same static list that GMCmdGroup offers, reachable here under a second name.
  Describe<GMHelper>("GMHelper", "Component")
      .Event("OnGMPanelActive", &GMHelper::OnGMPanelActive)
      .StaticField("Groups", &GMCmdGroup::Groups)
      .Field("currSelectGroup", &GMHelper::currSelectGroup)
      .Field("currSelectCMD", &GMHelper::currSelectCMD)
      .Field("currSelectParam", &GMHelper::currSelectParam)
      .Field("errorMsg", &GMHelper::errorMsg)
      .Operation("SelectGroup", &GMHelper::SelectGroup)
      .Operation("SelectCmd", &GMHelper::SelectCmd)
      .Operation("ExeCmd", &GMHelper::ExeCmd)
      .Operation("Destroy", &GMHelper::Destroy)
      .Operation("InitRect", &GMHelper::InitRect);
});
