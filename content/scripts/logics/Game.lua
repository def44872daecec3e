-- What the game calls when something happens, and the way through the menus.
require "logics.Notice"
require "logics.Player"
require "logics.Views"
require "logics.Garage"
require "logics.Race"

Game = {}

-- The program is up: its menu scene comes next.
function Game.OnInitOK()
  local facade = LuaSystem.LuaTransBase.GetSystemUIManager()
  facade:OpenGameScene(function()
    Views.Open("Title", Views.LiftCover)
  end)
end

function Game.OnGameSceneReady() Showroom.Bind() end
function Game.OnShowLoading(entering) end
function Game.OnHideLoading() end
function Game.OnRaceFailed(reason) Notice(reason) end
function Game.OnApplicationFocus(focused) end
function Game.OnApplicationPause(paused) end
