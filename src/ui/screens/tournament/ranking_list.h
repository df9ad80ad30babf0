#pragma once

#include "engine/ui/recycling_list.h"
#include "metagame/model/leagues/player_tournament.h"
#include "ui/framework/client_services.h"
#include "ui/theme/widgets.h"

namespace ui {

class GenericScrollerButton;
struct PlayerRowInfo;
class TournamentRankingViewCell;

// The standings of a group, with a line below those who go on.
struct TournamentRanking {
  std::vector<metagame::TournamentPlayerEntry> Entries;
  metagame::TournamentPlayerEntry PlayerEntry;  // the local one; he may be missing
  bool HasQualificationZone = false;
  int32_t QualificationSize = 0;  // how many go on; the line's row
  int32_t MinMatches = 0;         // that each of them has played
  float QualifiedPercentage = 0;

  TournamentRanking() = default;
  TournamentRanking(const metagame::TournamentBracket& bracket, std::string_view leagueType);
  // With the player still at a former place, while all others stand where they are now.
  TournamentRanking(const metagame::TournamentBracket& bracket, std::string_view leagueType,
                    int32_t previousPosition);

  // The zone ends with somebody who has played enough; those above him aren't asked.
  static int32_t GetQualificationSize(int32_t zone, std::span<const metagame::TournamentPlayerEntry> players,
                                      int32_t minMatches);

  int Count() const { return int(Entries.size()) + HasQualificationZone; }
  int ZoneRow() const { return HasQualificationZone ? QualificationSize : -1; }
  const metagame::TournamentPlayerEntry* At(int row) const;  // null: the line
  int FindRow(std::string_view playerId) const;              // −1: he isn't there
  int PlayerRow() const { return FindRow(PlayerEntry.Id); }
  bool IsOut(int row) const { return HasQualificationZone && row > QualificationSize; }
  // Whether to explain why two rows with the same result stand as they do: only once, and only to one of the two.
  bool IsPlayerCellTied(int row) const;
};

// How he stands, for a PlayerRowView.
PlayerRowInfo DescribeEntry(const metagame::TournamentPlayerEntry& entry, bool isPlayer);

// What a player needs to go on, in green: a row of its own, also in the rules.
class TournamentQualificationZoneCellView : public core::Behaviour {
 public:
  CLONEABLE(TournamentQualificationZoneCellView)
  static TournamentQualificationZoneCellView& Create(theme::Parent parent);
  void Setup(float percentage, int32_t minMatches);
  void Setup(int32_t minMatches);  // where the share differs
};

// The standings as a list. Buttons at its edges lead to its start and to the player's own row.
class TournamentRankingScrollView : public core::Behaviour, public ListDelegate {
 public:
  static TournamentRankingScrollView& Create(theme::Parent parent);  // all over it

  core::Event<const metagame::TournamentPlayerEntry&> CellClicked;
  core::Event<> TiedClicked;

  void SetRanking(const Services& services, TournamentRanking ranking);
  void JumpToPlayer(bool animated);
  // The same players in another order: each slides to his new row, and the list follows the local one.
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
  core::Ref<TournamentRankingViewCell> _cell;  // to copy, like the next
  core::Ref<ListCell> _zoneCell;
  core::Ref<GenericScrollerButton> _scrollToTop, _scrollToPlayerTop, _scrollToPlayerBottom;
  float _position = 0;
  bool _headsForPlayer = false;  // scrolls to his row
};

}  // namespace ui
