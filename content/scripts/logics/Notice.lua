NoticeView = {}
function NoticeView.Awake()
  local button = Component.ObjectOf(NoticeView.transform:Find("Card/Ok"))
  NoticeView.luaBehaviour:AddClick(button, NoticeView.Close, 0)
end
local covered  -- where the keys were
-- The return key presses its button, also when the menu comes back with a notice from a race.
function NoticeView.OnEnable()
  local ok = Component.ObjectOf(NoticeView.transform:Find "Card/Ok")
  if KeyFocus.Chosen() ~= ok then covered = KeyFocus.Chosen() end
  KeyFocus.Choose(ok)
end
-- Answers whether there was one to close.
function NoticeView.Close()
  if not SceneObject.Find "GameRootView/Main/UIRoot/TopPanel/NoticeView" then return false end
  KeyFocus.BeginAt(covered)
  LuaSystem.LuaTransBase.GetPanelManager():HidePanel("Notice", "Top")
  return true
end

-- Tells why something did not happen, until the player has read it. `title` is the id of a text.
function Notice(reason, title)
  LuaSystem.LuaTransBase.GetPanelManager():CreatePanel("Notice", "Top", function(view)
    local function show(line, text) Views.TextIn(view.transform, "Card/" .. line).text = text end
    show("Title", LocalizationMgr.GetTextById(title or "Notice_Race"))
    show("Reason", reason)
  end)
end
