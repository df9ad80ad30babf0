#pragma once

#include "engine/ui/recycling_list.h"
#include "metagame/model/leagues/player_tournament.h"
#include "ui/framework/client_services.h"
#include "ui/theme/widgets.h"

namespace ui {

class GenericScrollerButton;
struct PlayerRowInfo;
class TournamentRankingViewCell;

// The standings of a group, with a line below the players who advance.
struct TournamentRanking {
  std::vector<metagame::TournamentPlayerEntry> Entries;
  metagame::TournamentPlayerEntry PlayerEntry;  // the local player; may be missing from Entries
  bool HasQualificationZone = false;
  int32_t QualificationSize = 0;  // how many players advance; also the line's row
  int32_t MinMatches = 0;         // that a player needs to advance
  float QualifiedPercentage = 0;

  TournamentRanking() = default;
  TournamentRanking(const metagame::TournamentBracket& bracket, std::string_view leagueType);
  // Shows the player at a former place, while all others stand where they are now.
  TournamentRanking(const metagame::TournamentBracket& bracket, std::string_view leagueType,
                    int32_t previousPosition);

  // Shrinks the zone until its last player has played enough matches. Players above that one aren't checked.
  static int32_t GetQualificationSize(int32_t zone, std::span<const metagame::TournamentPlayerEntry> players,
                                      int32_t minMatches);

  int Count() const { return int(Entries.size()) + HasQualificationZone; }
  int ZoneRow() const { return HasQualificationZone ? QualificationSize : -1; }
  const metagame::TournamentPlayerEntry* At(int row) const;  // null for the row of the line (ZoneRow)
  int FindRow(std::string_view playerId) const;              // −1 if not listed
  int PlayerRow() const { return FindRow(PlayerEntry.Id); }
  bool IsBelowQualification(int row) const { return HasQualificationZone && row > QualificationSize; }
  // True if this row should explain its tie with the row above. Only one of the player's ties is explained.
  bool IsPlayerCellTied(int row) const;
};

// Describes an entry for a PlayerRowView.
PlayerRowInfo DescribeEntry(const metagame::TournamentPlayerEntry& entry, bool isPlayer);

// Says in green what players need to advance. It is a row of its own, and part of the rules.
class TournamentQualificationZoneCellView : public core::Behaviour {
 public:
  CLONEABLE(TournamentQualificationZoneCellView)
  static TournamentQualificationZoneCellView& Create(theme::Parent parent);
  void Setup(float percentage, int32_t minMatches);
  void Setup(int32_t minMatches);  // leaves out the share of players who advance, which differs by league
};

// The standings as a list. Buttons at its edges lead to its start and to the player's own row.
class TournamentRankingScrollView : public core::Behaviour, public ListDelegate {
 public:
  static TournamentRankingScrollView& Create(theme::Parent parent);  // fills its parent

  core::Event<const metagame::TournamentPlayerEntry&> CellClicked;
  core::Event<> TiedClicked;

  void SetRanking(const Services& services, TournamentRanking ranking);
  void JumpToPlayer(bool animated);
  // Shows the same players in a new order: each row slides to its place, and the list follows the player.
  void Climb(TournamentRanking ranking, float seconds);

  int GetNumberOfCells(RecyclingList&) override { return _ranking.Count(); }
  float GetCellViewSize(RecyclingList&, int) override;
  ListCell* GetCellView(RecyclingList& list, int row, int) override;

 protected:
  void Update() override;

 private:
  friend class TournamentRankingViewCell;
  void Show(TournamentRankingViewCell& cell, int row) const;
  void ScrollToTop();
  void ScrollToPlayer() { JumpToPlayer(true); }

  Services _services;
  TournamentRanking _ranking;
  core::Ref<RecyclingList> _list;
  core::Ref<TournamentRankingViewCell> _cell;  // template for rows, like _zoneCell
  core::Ref<ListCell> _zoneCell;
  core::Ref<GenericScrollerButton> _scrollToTop, _scrollToPlayerTop, _scrollToPlayerBottom;
  float _position = 0;
  bool _headsForPlayer = false;  // is scrolling to the player's row
};

}  // namespace ui
