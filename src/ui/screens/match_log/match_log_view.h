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

// Converts the lineup that somebody has played with.
std::vector<match::PlayerItem> ItemsOfBattleLogDeck(std::span<const metagame::BattleLogItem> items);

// One match of the log: the result, both lineups, and what the player won or lost.
class MatchLogViewCell : public core::Behaviour {
 public:
  static constexpr float Height = 812;
  static MatchLogViewCell& Create(theme::Parent parent);

  core::Event<const metagame::BattleLogEntry&> ReplayClicked, ShareClicked, CompareClicked, SelectClicked;
  core::Event<const metagame::PlayerItemInfo&> CardClicked;  // of either lineup
  core::Event<> DrinkClicked;                                // of either lineup
  core::Event<const metagame::BattleLogEntry&, const core::Transform&>
      OpponentClicked;  // with the place of the opponent's name

  void Setup(const Services& services, const metagame::BattleLogEntry& entry);
  void SetupCellToShareReplay();  // the match can only be selected, which replaces all other buttons

 private:
  void AddButton(AnimatedButton& button, core::Event<const metagame::BattleLogEntry&>& clicked);
  void ShowTournament(const TournamentAssets& look);
  void ShowForfeit();

  metagame::BattleLogEntry _logEntry;
  core::Ref<Image> _header, _cup, _scorePlate, _forfeit, _coins, _trophies;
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

  bool sharesReplays = false;  // shows only matches with a replay, for the player to select one

  void ShowLoading();
  void ShowConnectionError();
  void Setup(const Services& services, std::vector<metagame::BattleLogEntry> entries);
  void TransitionEnter();  // the matches come in one after the other

  // Opens a tooltip above the opponent's name, with a button for each of `choices`.
  void OpenTooltip(const core::Transform& name, std::span<const TooltipView::Choice> choices);

  int GetNumberOfCells(RecyclingList&) override { return int(_entries.size()); }
  float GetCellViewSize(RecyclingList&, int) override { return MatchLogViewCell::Height; }
  ListCell* GetCellView(RecyclingList& list, int index, int) override;

 private:
  Services _services;
  std::vector<metagame::BattleLogEntry> _entries;
  core::Ref<RecyclingList> _list;
  core::Ref<ListCell> _cell;  // copied for each row; filled when the row is first shown
  core::Ref<LoadingNotice> _notice;
};

}  // namespace ui
