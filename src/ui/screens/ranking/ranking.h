#pragma once

#include "engine/core/task.h"
#include "ui/screens/ranking/league_hub.h"
#include "ui/screens/ranking/ranking_view.h"

namespace core {
class Tween;
}

namespace ui {

// The champions to whose trophies a ranking can be limited. Without `Selection`, it counts all trophies.
struct CharacterRanking {
  std::vector<std::string> Options;
  std::shared_ptr<CharacterRankingSelection> Selection;
};

// A tab with a ranking.
class CharacterScopedRankingViewController : public LeagueHubTab<RankingView> {
 public:
  CharacterScopedRankingViewController(const Services& services, CharacterRanking characters);

 protected:
  void Present() override;
  void Dismiss() override;
  // Returns none if the ranking couldn't be loaded. Results of earlier requests are ignored.
  virtual core::Task<std::optional<RankingRows>> LoadRows(std::string characterId) = 0;

  const Services _services;
  core::CancelSource _loading;  // cancels requests for rows that nobody wants any more

 private:
  void LoadBoard();
  void StopLoading();
  std::string SelectedCharacterId() const;
  void ApplyScopeState(bool animate);
  void OnScope(RankingScope scope);
  void OnCharacterSelected(const std::string& id) { _characters.Selection->SelectCharacter(id); }
  void OnSelectionChanged();
  void CellClicked(const metagame::RankingEntry& entry, const core::Transform& row);
  void Show(const core::Task<std::optional<RankingRows>>& loaded);

  const CharacterRanking _characters;
  core::Connection _selectionChanged;
  core::Ref<core::Tween> _loadDebounce;
  int32_t _loadGeneration = 0;
};

// The ranking of everybody.
class RankingViewController final : public CharacterScopedRankingViewController {
 public:
  RankingViewController(const Services& services, metagame::RankingType type, CharacterRanking characters);
  LocalizedString GetName() const override;

 protected:
  core::Task<std::optional<RankingRows>> LoadRows(std::string characterId) override;

 private:
  const metagame::RankingType _rankingType;
};

// The ranking of the player's region.
class RegionRankingViewController final : public CharacterScopedRankingViewController {
 public:
  RegionRankingViewController(const Services& services, std::string countryCode, CharacterRanking characters)
      : CharacterScopedRankingViewController(services, std::move(characters)),
        _countryCode(std::move(countryCode)) {}
  LocalizedString GetName() const override;

 protected:
  core::Task<std::optional<RankingRows>> LoadRows(std::string characterId) override;

 private:
  const std::string _countryCode;
};

}  // namespace ui
