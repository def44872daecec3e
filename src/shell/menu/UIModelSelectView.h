// A screen to choose how to race: a list of modes, and around it the panels for chapters, rooms and ghosts. All of them
// are found below the screen's own object; what a template leaves out is skipped.
#pragma once

#include <string>
#include <vector>

#include "engine/Layout.h"
#include "engine/Records.h"
#include "engine/Text.h"
#include "engine/Widgets.h"
#include "setup/RzPlayerData.h"

class UIModelSelectView : public engine::Component {
 public:
  using Object = engine::Ref<engine::SceneObject>;
  enum ModeType { kTestRoom, kLanRace, kInternetRace, kChapters };

  // An entry of the list of modes.
  class ModelSelectCell : public engine::Component {
   public:
    int type = 0;
    void SetData() {}
    void SetPolySpeed() {}
  };
  // A player in a room. RefreshWaitingList fills it; what others tell it has no effect.
  class ModelWaitingCell : public engine::Component {
   public:
    int idx = 0;
    std::string nameCell;
    void Init(int idx, const std::string& name, int roleId, int kartId, bool isMaster, bool isReady, uint64_t userId) {}
    void OnUpdateReadyText(bool isReady, const std::string& name) {}
    void OnUpdateCell(int roleId, int kartId) {}
    void OnEndEditName(const std::string& text) {}
  };
  // Somebody's ghost to race against.
  class GhostItemCell : public engine::Component {
   public:
    int localCellIdx = 0;
    uint32_t id = 0, Rank = 0;
    std::string ghostFileName;
    RzPlayerData ghostData;
    engine::Ref<engine::Image> _backPic;
    void OnSetSel(bool isSelected);
  };
  class ActInfoCell : public engine::Component {
   public:
    uint32_t typeId = 0, actId = 0;
    void OnInit(uint32_t id, uint32_t type) { actId = id, typeId = type; }
  };

  // ---- set by the template ----
  engine::Ref<engine::Transform> sectionContent;
  Object sectionCell, GhostActivityView, GhostPrepareView, GhostActCell, GhostActCellParent;
  std::vector<engine::Ref<engine::Texture>> SceneTexture;  // one for each course

  engine::Ref<ModelWaitingCell> ownerCell;  // of the player at this machine
  std::vector<engine::Ref<GhostItemCell>> ghostPlayerList;
  int ghostType = 0;
  uint32_t SectionID() const { return _sectionId; }
  uint32_t ActId() const { return _actId; }
  int SelectedIdx() const { return _selectedIdx; }
  uint32_t SelectedRank() const { return _selectedRank; }
  int16_t TrackId() const { return _trackId; }

  // ---- modes ----
  void InitView(bool isOffline);
  void SetInitStatus();
  void InitLocalView();
  void CreateViewShow(bool ret, int type);
  void OnClickMatch();
  void OnClickEmpty() { CreateViewShow(false, _currentType); }  // beside the buttons of a panel
  void OnHide();

  // ---- rooms ----
  void OnClickJoin();
  void OnClickCancelBtn();
  void OnClickLapLeftBtn() { ChangeLaps(-1); }
  void OnClickLapRightBtn() { ChangeLaps(1); }
  void OnClickModelBtn();
  void OnClickValueChange(engine::Needed<engine::SceneObject> obj);
  void OnRefreshRoomId(int roomID);
  void InitWanJoinView(bool isServer);
  void OnLeaveWanRoom();
  void RefreshWaitingList(const engine::Records<RzPlayerData>& players);

  // ---- chapters; a section is raced alone ----
  void OnShowSectionView(int chapId);
  class SectionCell* FindSectionListWithId(uint32_t id) const;
  void OnClickDetailTrack(uint32_t sectionId);
  void OnClickSectionStart();
  void OnCloseChapterBtn();
  void OnCloseChapterTrackBtn();
  void OnCloseChapterTrackDetailBtn();

  // ---- ghosts ----
  void OnViewHandleGhostInfoAck(const std::vector<uint32_t>& ingList, const std::vector<uint32_t>& notList, int type);
  void OnViewHandleDetailActAck(uint32_t result, uint32_t rank, uint32_t actId, uint32_t actType);
  void OnSelectGhostPlayer(int idx);
  void OnClickBackGhostActView();
  void OnClickBackGhostPrepareView();

  // ---- these have no effect ----
  void OnClickGhost() {}
  void OnClickChallTime() {}
  void OnClickBack() {}
  void OnClickCreate() {}
  void OnClickNextBtn() {}
  void OnClickBackBtn() {}
  void OnClickStart() {}
  void OnClickBackWaiting() {}
  void OnClickJumpFactory() {}
  void OnClickJoinOKBtn() {}
  void OnClickGhostStartGame() {}
  void SetKartImage() {}
  void InitContent() {}
  void InitWaitingCells() {}
  void UpdateCell() {}
  void SetTrackContentPos() {}

  static bool IsNumberic(const std::string& text);
  void OnDestroy() override;

 private:
  engine::SceneObject* Find(const char* path) const;
  template <class T>
  T* Find(const char* path) const;
  void FindMode(const char* path, int type, Object& entry, engine::Ref<engine::Text>& caption);
  void SetMode(const Object& entry, engine::Text* caption, const char* words, int type);
  void SetInitSceneInfo();
  void ChangeLaps(int by);
  void AddActivity(uint32_t actId, uint32_t type);

  Object _modelView, _firstMode, _netGameBtn, _ghostView, _ghostChanllTimeView, _matchView;
  Object _createView, _createSetting, _waitingPanel, _joinGame, _itemWaiting, _btnGameStart;
  Object _chapterView, _chapterTrackView, _chapterTrackDetailView;
  engine::Ref<engine::Text> _modelText, _tempText, _raceModel, _lapNum, _roomId, _waitingRoomId, _startText;
  engine::Ref<engine::Text> _sectionTrackName, _sectionTrackLength, _sectionTrackInfo;
  engine::Ref<engine::InputField> _roomInput;
  engine::Ref<engine::GridLayoutGroup> _content;
  engine::Ref<engine::Toggle> _track0;
  Object _trackParent;
  std::vector<engine::Ref<engine::Sprite>> courseSprites_;
  std::vector<engine::Ref<class SectionCell>> _showSectionList;

  int _currentType = -1;  // of the panel that was shown last
  int _currentChap = -1, _lapCount = 1, _gameMode = 0, _selectedIdx = -1;
  int16_t _selectTrackId = 0, _trackId = 0;
  uint32_t _sectionId = 0, _actId = 0, _selectedRank = 0;
};

// A section of a chapter.
class SectionCell : public engine::Component {
 public:
  uint32_t SectionID() const { return _sectionId; }
  void InitCell(uint32_t id);
  void UpdateCell(bool show);

 private:
  engine::Ref<engine::Image> _back;
  engine::Ref<engine::SceneObject> _coverImg;
  uint32_t _sectionId = 0;
};
