NoticeView = {}
function NoticeView.Awake()
  local button = Component.ObjectOf(NoticeView.transform:Find("Card/Ok"))
  NoticeView.luaBehaviour:AddClick(button, function() LuaSystem.LuaTransBase.GetPanelManager():HidePanel("Notice", "Top") end, 0)
end

-- Tells why something did not happen, until the player has read it.
function Notice(reason)
  LuaSystem.LuaTransBase.GetPanelManager():CreatePanel("Notice", "Top", function(view)
    Component.ObjectOf(view.transform:Find("Card/Reason")):GetComponent("Text").text = reason
  end)
end
