-- What the game calls when something happens, and the way through the menus.
require "logics.Notice"
require "logics.Player"
require "logics.Records"
require "logics.Result"
require "logics.Items"
require "logics.Views"
require "logics.Story"
require "logics.Guide"
require "logics.Settings"
require "logics.Garage"
require "logics.Wardrobe"
require "logics.Race"
require "logics.Career"
require "logics.Lesson"
require "logics.Table"
require "logics.Podium"
require "logics.IMManager"
require "logics.IMControl"
require "logics.Online"
require "logics.Seats"
require "logics.Together"
require "logics.Find"
require "logics.GMManager"

-- How buttons that scripts bind answer to the finger.
ButtonEffectMgr.Clear()
ButtonEffectMgr.Add(0, true, ButtonEffectType.Scale, 1, 0.9, 0.08, 0)
ButtonEffectMgr.Add(0, false, ButtonEffectType.Scale, 0.9, 1, 0.08, 0)

-- Milliseconds that an answer may take in a race over a network: above, the race shows the player's line as weak.
PingMax = 200

Game = {}

-- The program is up: its menu scene comes next.
function Game.OnInitOK()
  local facade = LuaSystem.LuaTransBase.GetSystemUIManager()
  facade:SetHighFpsOn(Smooth.IsOn())
  ItemHelper.Begin()
  facade:OpenGameScene(function()
    Guide.Begin()
    Views.Open("Title", Views.LiftCover)
  end)
end

function Game.OnGameSceneReady()
  Showroom.Bind()
  Result.of = {}
  if Views.current == "Table" then Views.Open "Title" end
  Together.ComeBack()
  Views.Refresh()
  if Views.current then Guide.Arrive(Views.current) end
end
function Game.OnFinishShowResultScene() Podium.Open() end
function Game.OnShowLoading(entering)
  if not entering or not Showroom.IsOpen() then return end
  Guide.Leave()  -- what is said at a race's end waits for him in the menu
  Match.MakeWay()
  Views.LeaveForRace()
end
-- In a room on the local network.
Game.OnClientConnect, Game.NotfiyUpdChange, Game.NotifyClientWaitingShow = Together.TellPlan, Together.ShowPlayers, Together.ShowPlan
function Game.OnShowResultScene()
  Together.TellResult()
  Podium.coins = Result.KeepWithOthers()
end
-- The window is closed. A race ends only some seconds after the player has crossed the line, and he keeps what it has brought.
function Game.OnApplicationQuit()
  local race, running = LuaSystem.LuaTransBase.GetRzData().ingameData, 1  -- by inGameState
  if Result.WithOthers() then return Result.KeepWithoutPodium() end
  if not race.isMainRoleFinished or race.inGameState ~= running or not Result.HudOfRace() then return end
  if ARControl.isArRace then return ARControl.Keep() end
  LuaSystem.GhostBattle.OnBattleEnd()  -- his ghost
  Result.Keep()
end
function Game.OnRaceFailed(reason) Together.GiveUp() Match.GiveUp() Notice(reason) end
-- Nothing happens here when these are called; the last three belong to older menus.
for _, name in ipairs {"OnApplicationFocus", "OnApplicationPause", "OnEnterInGameScene", "OnHideLoading", "OnGameOver",
  "OnInitMain", "OnInitMatchView", "OnResetMatchView"} do Game[name] = function() end end
-- A lesson that was marked as isTutorial is over, and nobody else opens the menu then.
function Game.TutourialToLogin() LuaSystem.LuaTransBase.GetSystemUIManager():OpenGameScene() end
