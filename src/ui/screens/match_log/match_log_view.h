#pragma once

#include "engine/ui/recycling_list.h"
#include "metagame/social/battle_log.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view.h"
#include "ui/kit/tooltip_view.h"
#include "ui/theme/widgets.h"

namespace match {
struct PlayerItem;
}
namespace metagame {
struct PlayerItemInfo;
}  // namespace metagame

namespace ui {

struct TournamentAssets;
class AnimatedButton;
class LoadingNotice;
class MatchLogSide;

// What somebody played with.
std::vector<match::PlayerItem> ItemsOfBattleLogDeck(std::span<const metagame::BattleLogItem> items);

// A match: who won with which lineups, and what it has brought.
class MatchLogViewCell : public core::Behaviour {
 public:
  static constexpr float Height = 812;
  static MatchLogViewCell& Create(theme::Parent parent);

  core::Event<const metagame::BattleLogEntry&> ReplayClicked, ShareClicked, CompareClicked, SelectClicked;
  core::Event<const metagame::PlayerItemInfo&> CardClicked;  // of either lineup
  core::Event<> DrinkClicked;                                // likewise
  core::Event<const metagame::BattleLogEntry&, const core::Transform&>
      OpponentClicked;  // and where his name is

  void Setup(const Services& services, const metagame::BattleLogEntry& entry);
  void SetupCellToShareReplay();  // it is only to be chosen, in place of all else that it offers

 private:
  void AddButton(AnimatedButton& button, core::Event<const metagame::BattleLogEntry&>& clicked);
  void ShowTournament(const TournamentAssets& look);

  metagame::BattleLogEntry _logEntry;
  core::Ref<Image> _header, _scorePlate, _forfeit, _coins, _trophies;
  core::Ref<Text> _result, _score, _tour, _date;
  core::Connection _tournamentLook;
  core::Ref<MatchLogSide> _player, _opponent;
  core::Ref<AnimatedButton> _replayButton, _shareButton, _compareButton, _selectButton, _opponentButton;
};

// The player's last matches, the latest first.
class MatchLogView : public RegularView, public ListDelegate {
 public:
  static MatchLogView& Create();

  core::Event<const metagame::BattleLogEntry&> ReplayClicked, ShareClicked, CompareClicked, SelectClicked;
  core::Event<const metagame::PlayerItemInfo&> CardClicked;
  core::Event<const metagame::BattleLogEntry&, const core::Transform&> OpponentClicked;
  core::Event<> DrinkClicked, RetryClicked;

  bool sharesReplays = false;  // one of them is to be chosen: of those with a replay

  void ShowLoading();
  void ShowConnectionError();
  void Setup(const Services& services, std::vector<metagame::BattleLogEntry> entries);
  void TransitionEnter();  // its matches come in one after the other

  // What the player can do about an opponent, over his name.
  void OpenTooltip(const core::Transform& name, std::span<const TooltipView::Choice> choices);

  int GetNumberOfCells(RecyclingList&) override { return int(_entries.size()); }
  float GetCellViewSize(RecyclingList&, int) override { return MatchLogViewCell::Height; }
  ListCell* GetCellView(RecyclingList& list, int index, int) override;

 private:
  Services _services;
  std::vector<metagame::BattleLogEntry> _entries;
  core::Ref<RecyclingList> _list;
  core::Ref<ListCell> _cell;  // to copy; the match comes into it when it is first shown
  core::Ref<LoadingNotice> _notice;
};

}  // namespace ui
