#include "menu/UIModelSelectView.h"

#include "config/ConfigHelper.h"
#include "config/RzConfig.h"
#include "core/App.h"
#include "core/GameObjectUtils.h"
#include "core/StringUtils.h"
#include "engine/Console.h"
#include "engine/Types.h"
#include "hud/HudTools.h"
#include "race/MainGameManager.h"
#include "scripting/LuaUtil.h"
#include "scripting/SoundManager.h"
#include "setup/RzData.h"
#include "ui/EventTriggerListener.h"

using namespace engine;
using namespace hud;
using LuaSystem::ConfigHelper;
using LuaSystem::LuaUtil;
using mygui::EventTriggerListener;

static constexpr char kItems[] = "道 具", kSpeed[] = "竞 速";
static constexpr char kPreparing[] = "Play_BGM_Preparing", kHall[] = "Play_BGM_Hall";

static void ChangeMusic(const char* event) {
  if (App::soundManager) App::soundManager->ChangeMusic(event);
}
static void OnClick(SceneObject* button, std::function<void()> call, bool isBaseSound = true) {
  if (button) EventTriggerListener::Get(button, isBaseSound)->onClick = [call](SceneObject*) { call(); };
}
static void Clear(SceneObject* parent) {
  if (parent) GameObjectUtils::DestroyChildren(*parent);
}
static SceneObject* AddCell(SceneObject* source, Transform* parent) {
  if (!source || !parent) return nullptr;
  SceneObject* cell = Instantiate(*source, parent);
  cell->SetActive(true);
  return cell;
}

// ---- cells ----

void UIModelSelectView::GhostItemCell::OnSetSel(bool isSelected) {
  if (_backPic) _backPic->color = isSelected ? Color{0, 1, 0, 1} : Color{0, 0, 1, 1};
}
void SectionCell::InitCell(uint32_t id) {
  _sectionId = id;
  _back = LuaUtil::Get<Image>(&Owner(), "ChapterImg");
  _coverImg = LuaUtil::Child(&Owner(), "CoverImg");
}
void SectionCell::UpdateCell(bool show) { Show(_coverImg, show); }

// ---- the parts of the screen ----

SceneObject* UIModelSelectView::Find(const char* path) const { return LuaUtil::Child(&Owner(), path); }
template <class T>
T* UIModelSelectView::Find(const char* path) const {
  return LuaUtil::Get<T>(&Owner(), path);
}

void UIModelSelectView::FindMode(const char* path, int type, Object& entry, Ref<Text>& caption) {
  entry = Find(path);
  if (!entry) return;
  auto& cell = entry->GetOrAddComponent<ModelSelectCell>();
  cell.type = type;
  EventTriggerListener::Get(entry.Get(), true)->onClick = [self = Ref(this), cell = Ref(&cell)](SceneObject*) {
    self->CreateViewShow(true, cell->type);
  };
  if (!caption) caption = LuaUtil::Get<Text>(entry, "Text");
}

void UIModelSelectView::InitView(bool isOffline) {
  using V = UIModelSelectView;
  auto bind = [this](SceneObject* button, void (V::*method)(), bool isBaseSound = true) {
    OnClick(
        button, [self = Ref(this), method] { (*self.*method)(); }, isBaseSound);
  };

  _modelView = Find("BackImage");
  FindMode("BackImage/Scroll View/Viewport/Content/Cell", isOffline ? kTestRoom : kLanRace, _firstMode, _modelText);
  FindMode("BackImage/Scroll View/Viewport/Content/Cell1", isOffline ? kChapters : kInternetRace, _netGameBtn,
           _tempText);
  _ghostView = Find("BackImage/Scroll View/Viewport/Content/Cell2");
  _ghostChanllTimeView = Find("BackImage/Scroll View/Viewport/Content/Cell3");
  _matchView = Find("BackImage/Scroll View/Viewport/Content/Cell4");
  bind(_ghostView, &V::OnClickGhost);
  bind(_ghostChanllTimeView, &V::OnClickChallTime);
  bind(_matchView, &V::OnClickMatch);
  bind(LuaUtil::Child(GhostActivityView, "BackButton"), &V::OnClickBackGhostActView);
  bind(LuaUtil::Child(GhostPrepareView, "BackButton"), &V::OnClickBackGhostPrepareView);
  bind(LuaUtil::Child(GhostPrepareView, "StartBtn"), &V::OnClickGhostStartGame);
  bind(Find("BackImage/BackButton"), &V::OnClickBack);

  _createView = Find("CreateGamePanel");
  bind(_createView, &V::OnClickEmpty);
  bind(Find("CreateGamePanel/CreateInit/CreateGame"), &V::OnClickCreate);
  bind(Find("CreateGamePanel/CreateInit/JoinGame"), &V::OnClickJoin);

  if ((_createSetting = Find("CreateSetting"))) {
    bind(Find("CreateSetting/NextBtn"), &V::OnClickNextBtn, false);
    bind(Find("CreateSetting/BackBtn"), &V::OnClickBackBtn);
    bind(Find("CreateSetting/ParamPanel/Lap/LeftBtn"), &V::OnClickLapLeftBtn);
    bind(Find("CreateSetting/ParamPanel/Lap/RightBtn"), &V::OnClickLapRightBtn);
    bind(Find("CreateSetting/ParamPanel/Model/LeftBtn"), &V::OnClickModelBtn);
    bind(Find("CreateSetting/ParamPanel/Model/RightBtn"), &V::OnClickModelBtn);
    _lapNum = Find<Text>("CreateSetting/ParamPanel/Lap/Num");
    _raceModel = Find<Text>("CreateSetting/ParamPanel/Model/ModelT");
    _roomId = Find<Text>("CreateSetting/Text/RoomNum");
    _track0 = Find<Toggle>("CreateSetting/TrackPanel/0");
    _trackParent = Find("CreateSetting/TrackPanel/ScrollView/Viewport/Content");
    SetInitSceneInfo();
  }

  if ((_waitingPanel = Find("WaitingPanel"))) {
    bind(Find("WaitingPanel/BackBtn"), &V::OnClickBackWaiting);
    for (const char* choice : {"Button", "Button (1)", "Button (2)"})  // driver, kart, wheels
      bind(LuaUtil::Child(_waitingPanel, std::string("BtnPanel/") + choice), &V::OnClickJumpFactory);
    _btnGameStart = Find("WaitingPanel/StartBtn");
    bind(_btnGameStart, &V::OnClickStart, false);
    _startText = _btnGameStart ? _btnGameStart->GetComponentInChildren<Text>(true) : nullptr;
    _itemWaiting = Find("WaitingPanel/PlayerList/Viewport/PlayerItem");
    Show(_itemWaiting, false);
    _content = Find<GridLayoutGroup>("WaitingPanel/PlayerList/Viewport/Content");
    _waitingRoomId = Find<Text>("WaitingPanel/RoomNum");
  }

  _joinGame = Find("JoinGamePanel");
  bind(Find("JoinGamePanel/Back/Cancel"), &V::OnClickCancelBtn);
  bind(Find("JoinGamePanel/Back/OK"), &V::OnClickJoinOKBtn);
  _roomInput = Find<InputField>("JoinGamePanel/Back/InputField");

  _chapterView = Find("ChapterPanel");
  _chapterTrackView = Find("ChapterTrackPanel");
  _chapterTrackDetailView = Find("ChapterTrackDetailPanel");
  bind(Find("ChapterPanel/BackButton"), &V::OnCloseChapterBtn);
  bind(Find("ChapterTrackPanel/BackButton"), &V::OnCloseChapterTrackBtn);
  bind(Find("ChapterTrackDetailPanel/BackButton"), &V::OnCloseChapterTrackDetailBtn);
  bind(Find("ChapterTrackDetailPanel/Button"), &V::OnClickSectionStart);
  _sectionTrackName = Find<Text>("ChapterTrackDetailPanel/DetailBack/Name");
  _sectionTrackLength = Find<Text>("ChapterTrackDetailPanel/DetailBack/Text/Num");
  _sectionTrackInfo = Find<Text>("ChapterTrackDetailPanel/DetailBack/Tip");
}

// ---- modes ----

void UIModelSelectView::SetMode(const Object& entry, Text* caption, const char* words, int type) {
  Write(caption, InWords(words));
  if (auto* cell = entry ? entry->GetComponent<ModelSelectCell>() : nullptr) cell->type = type;
}

void UIModelSelectView::InitLocalView() {
  bool isOffline = Race().isOffLine;
  SetMode(_firstMode, _modelText, isOffline ? "道具大奖赛" : "局域网联网", isOffline ? kChapters : kLanRace);
  SetMode(_netGameBtn, _tempText, isOffline ? "离线测试" : "互联网游戏", isOffline ? kTestRoom : kInternetRace);
  Show(_matchView, !isOffline);
  Show(_ghostView, isOffline);
  Show(_ghostChanllTimeView, isOffline);
}

void UIModelSelectView::SetInitStatus() {
  InitLocalView();
  Show(_modelView, true);
  for (const Object& panel : {_createView, _joinGame, _createSetting, _waitingPanel, _ghostView, _ghostChanllTimeView})
    Show(panel, false);
  Show(_matchView, true);
  RefreshWaitingList({});
}

void UIModelSelectView::CreateViewShow(bool ret, int type) {
  _currentType = type;
  if (type == kChapters) Show(_chapterView, ret);
  if (type == kLanRace || type == kInternetRace) Show(_createView, ret);
  if (type != kTestRoom) return;
  Write(_roomId, "");
  Show(_createSetting, ret);
  ChangeMusic(ret ? kPreparing : kHall);
  Write(_raceModel, InWords(kItems));
  Write(_lapNum, "1");
}

void UIModelSelectView::OnClickMatch() {
  OnHide();
  LuaUtil::CallMethod("Game", "OnInitMatchView");
}
void UIModelSelectView::OnHide() { Owner().SetActive(false); }

// ---- rooms ----

// A picture for each course to choose from.
void UIModelSelectView::SetInitSceneInfo() {
  Clear(_trackParent);
  size_t courses = std::min(RzConfig::Instance().TrackCfg.tracks.size(), SceneTexture.size());
  for (size_t i = 0; _track0 && _trackParent && i < courses; ++i) {
    SceneObject* made = AddCell(&_track0->Owner(), &_trackParent->GetTransform());
    made->name = std::to_string(i);
    OnClick(made, [self = Ref(this), made = Ref(made)] { self->OnClickValueChange(made.Get()); });
    Texture* texture = SceneTexture[i];
    if (!texture) continue;
    Rect whole{0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
    courseSprites_.emplace_back(Sprite::Create(texture, whole, {}));
    SetSprite(made->GetComponent<Image>(), courseSprites_.back());
  }
}
void UIModelSelectView::OnDestroy() {
  for (const auto& sprite : courseSprites_) Destroy(sprite);
}

void UIModelSelectView::OnClickJoin() {
  Show(_createView, false);
  Show(_joinGame, true);
}

void UIModelSelectView::OnClickCancelBtn() { Show(_joinGame, false); }

void UIModelSelectView::ChangeLaps(int by) {
  auto laps = _lapNum ? StringUtils::ParseInt(_lapNum->GetText()) : std::nullopt;
  if (laps) Write(_lapNum, std::max(int64_t{*laps} + by, int64_t{0}));
}

void UIModelSelectView::OnClickModelBtn() {
  bool toItems = Race().inGameMode != RzInGameMode::IGM_Item;
  Race().inGameMode = toItems ? RzInGameMode::IGM_Item : RzInGameMode::IGM_Speed;
  Write(_raceModel, InWords(toItems ? kItems : kSpeed));
}

void UIModelSelectView::OnClickValueChange(Needed<SceneObject> obj) {
  LuaSystem::SoundManager::PlayUISound("Play_ui_click", &Owner());
  if (auto id = StringUtils::ParseInt(obj->name)) _trackId = static_cast<int16_t>(*id);
}

void UIModelSelectView::OnRefreshRoomId(int roomID) {
  Write(_roomId, roomID);
  Show(_roomId, true);
  Write(_waitingRoomId, roomID);
}

void UIModelSelectView::InitWanJoinView(bool isServer) {
  Show(_joinGame, false);
  Show(_waitingPanel, true);
  ChangeMusic(kPreparing);
  Write(_startText, InWords(isServer ? "开始" : "准备"));
}

void UIModelSelectView::OnLeaveWanRoom() {
  Show(_modelView, true);
  for (const Object& panel : {_createView, _waitingPanel, _createSetting}) Show(panel, false);
}

void UIModelSelectView::RefreshWaitingList(const engine::Records<RzPlayerData>& players) {
  if (!_content) return;
  Clear(&_content->Owner());
  for (const RzPlayerData& player : players) {
    SceneObject* row = AddCell(_itemWaiting, &_content->GetTransform());
    if (!row) return;
    auto* cell = row->AddComponent<ModelWaitingCell>();
    cell->idx = player.playerIdx, cell->nameCell = player.playerName;
    WriteName(row->GetComponentInChildren<Text>(true), player.playerName);
  }
}

// ---- chapters ----

void UIModelSelectView::OnCloseChapterBtn() { Show(_chapterView, false); }
void UIModelSelectView::OnCloseChapterTrackBtn() { Show(_chapterTrackView, false); }
void UIModelSelectView::OnCloseChapterTrackDetailBtn() { Show(_chapterTrackDetailView, false); }

void UIModelSelectView::OnShowSectionView(int chapId) {
  Show(_chapterView, false);
  Show(_chapterTrackView, true);
  if (chapId == _currentChap) return;
  _showSectionList.clear();
  _currentChap = chapId;
  if (sectionContent) Clear(&sectionContent->Owner());
  auto chapter = RzConfig::Instance().ChapterCfg.GetRzChapterUnitCfg(chapId);
  if (!chapter) return;
  for (const std::string& part : StringUtils::Split(chapter->allSectionIdList, ':')) {
    auto id = StringUtils::ParseInt(part);
    SceneObject* made = id && *id >= 0 ? AddCell(sectionCell, sectionContent) : nullptr;
    if (!made) continue;
    auto* cell = made->AddComponent<SectionCell>();
    cell->InitCell(static_cast<uint32_t>(*id));
    OnClick(made, [self = Ref(this), id = cell->SectionID()] { self->OnClickDetailTrack(id); });
    _showSectionList.push_back(cell);
  }
}

SectionCell* UIModelSelectView::FindSectionListWithId(uint32_t id) const {
  SectionCell* found = nullptr;
  for (const auto& cell : _showSectionList)
    if (cell && cell->SectionID() == id) found = cell;
  return found;
}

void UIModelSelectView::OnClickDetailTrack(uint32_t sectionId) {
  _sectionId = sectionId, _lapCount = 1;
  auto section = ConfigHelper::GetSectionById(static_cast<int>(sectionId));
  if (!section) return;
  _selectTrackId = section->sectionTrackId, _lapCount = section->lap, _gameMode = section->mode;
  if (auto track = ConfigHelper::GetTrackById(_selectTrackId)) {
    Write(_sectionTrackName, InWords(("Track_" + std::to_string(_selectTrackId)).c_str()));
    Write(_sectionTrackLength, ValueTraits<float>::To(track->trackLength).ToText() + " M");
    Write(_sectionTrackInfo, InWords(section->sectionInfo.c_str()));
  }
  Show(_chapterTrackView, false);
  Show(_chapterTrackDetailView, true);
}

void UIModelSelectView::OnClickSectionStart() {
  struct Mode {
    RzInGameMode race;
    RzSingleGameMode single;
  };
  static constexpr Mode kModes[] = {{RzInGameMode::IGM_Item, RzSingleGameMode::SubMode_Item},
                                    {RzInGameMode::IGM_Speed, RzSingleGameMode::SubMode_Speed},
                                    {RzInGameMode::IGM_Speed, RzSingleGameMode::SubMode_Drift}};
  MainGameManager::KnownCourse(_selectTrackId);
  MainGameManager& game = MainGameManager::Instance();
  game.sectionId = _sectionId, game.trackId = _selectTrackId, game.lapCount = _lapCount;
  bool isKnown = _gameMode >= 0 && _gameMode < static_cast<int>(std::size(kModes));
  if (!isKnown) console::Info("<color=red>Invalid gameMode=" + std::to_string(_gameMode) + "</color>");
  const Mode& mode = kModes[isKnown ? _gameMode : 0];
  RzInGameData& race = Race();
  race.Reset();
  race.inGameType = RzInGameType::IGT_Single;
  race.totalLap = _lapCount, race.trackId = _selectTrackId;
  race.inGameMode = mode.race, race.singleGameMode = mode.single;
  game.ChangeToGameScene();
  Show(_chapterTrackDetailView, false);
}

// ---- ghosts ----

void UIModelSelectView::OnClickBackGhostActView() { Show(GhostActivityView, false); }
void UIModelSelectView::OnClickBackGhostPrepareView() { Show(GhostPrepareView, false); }

void UIModelSelectView::AddActivity(uint32_t actId, uint32_t type) {
  Transform* parent = GhostActCellParent ? &GhostActCellParent->GetTransform() : nullptr;
  if (SceneObject* cell = AddCell(GhostActCell, parent)) cell->AddComponent<ActInfoCell>()->OnInit(actId, type);
}

void UIModelSelectView::OnViewHandleGhostInfoAck(const std::vector<uint32_t>& ingList,
                                                 const std::vector<uint32_t>& notList, int type) {
  Show(GhostActivityView, true);
  ghostType = type;
  Clear(GhostActCellParent);
  size_t known = RzConfig::Instance().ActivityCfg.activities.size();
  for (size_t i = 0; i < ingList.size(); ++i)
    if (ingList[i] < known) AddActivity(static_cast<uint32_t>(i), static_cast<uint32_t>(type));
  for (uint32_t activity : notList)
    if (activity < known) AddActivity(0, 0);
}

void UIModelSelectView::OnViewHandleDetailActAck(uint32_t, uint32_t, uint32_t actId, uint32_t) {
  Show(GhostActivityView, false);
  Show(GhostPrepareView, true);
  _actId = actId;
}

void UIModelSelectView::OnSelectGhostPlayer(int idx) {
  for (int i = 0; i < static_cast<int>(ghostPlayerList.size()); ++i) {
    GhostItemCell* cell = At(ghostPlayerList, i);
    if (!cell) continue;
    cell->OnSetSel(i == idx);
    if (i == idx) _selectedIdx = idx, _selectedRank = cell->Rank;
  }
}

bool UIModelSelectView::IsNumberic(const std::string& text) { return StringUtils::ParseInt(text).has_value(); }

static void DescribeModelSelect() {
  using V = UIModelSelectView;
  Describe<V::ModelSelectCell>("UIModelSelectView.ModelSelectCell", "Component");
  Describe<V::ModelWaitingCell>("UIModelSelectView.ModelWaitingCell", "Component");
  Describe<V::GhostItemCell>("UIModelSelectView.GhostItemCell", "Component")
      .Field("_backPic", &V::GhostItemCell::_backPic);
  Describe<V::ActInfoCell>("UIModelSelectView.ActInfoCell", "Component");
  Describe<SectionCell>("SectionCell", "Component");
  Describe<V>("UIModelSelectView", "Component")
      .Field("sectionContent", &V::sectionContent)
      .Field("sectionCell", &V::sectionCell)
      .Field("GhostActivityView", &V::GhostActivityView)
      .Field("GhostPrepareView", &V::GhostPrepareView)
      .Field("GhostActCell", &V::GhostActCell)
      .Field("GhostActCellParent", &V::GhostActCellParent)
      .Field("SceneTexture", &V::SceneTexture)
      .Operation("OnLeaveWanRoom", &V::OnLeaveWanRoom)
      .Operation("OnShowSectionView", &V::OnShowSectionView)
      .Operation("OnClickValueChange", &V::OnClickValueChange);
}
static const engine::Description modelSelect(&DescribeModelSelect);
