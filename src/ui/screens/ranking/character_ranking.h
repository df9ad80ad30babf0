#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/event.h"
#include "ui/framework/client_services.h"
#include "ui/theme/widgets.h"

namespace metagame {
class CharacterItemState;
}

namespace ui {

class Group;
class RewardsScroller;

ENUM(RankingScope, int32_t, TotalTrophies, Champions)

// Whose trophies rankings count: all that a player has, or those won with one champion. The tabs of a league hub share
// it.
class CharacterRankingSelection : public core::Object {
 public:
  core::Event<> Changed;

  RankingScope Scope() const { return _scope; }
  bool IsChampions() const { return _scope == RankingScope::Champions; }
  const std::string& SelectedCharacterId() const { return _selectedCharacterId; }
  void SetScope(RankingScope scope);
  void SelectCharacter(const std::string& characterId);
  void EnsureCharacter(const std::string& defaultCharacterId);  // unless one is chosen

  std::optional<float> Scroll;  // how far the champions have moved, when somebody has seen them

 private:
  RankingScope _scope = RankingScope::TotalTrophies;
  std::string _selectedCharacterId;
};

// The champions to choose from: first those that the player has, then legends, then as players meet them.
class CharacterRankingRoster {
 public:
  explicit CharacterRankingRoster(const Services& services) : _services(services) {}

  std::string EquippedCharacterId() const;
  std::vector<std::string> Build() const;
  std::weak_ordering Compare(const metagame::CharacterItemState& a,
                             const metagame::CharacterItemState& b) const;
  static bool IsOwned(const metagame::CharacterItemState& state);

 private:
  const Services _services;
};

// Champions side by side, one of them chosen. It folds away.
class CharacterRankingSelectorView : public core::Behaviour {
 public:
  static CharacterRankingSelectorView& Create(theme::Parent parent);

  core::Event<const std::string&> Selected;

  void Setup(const Services& services, std::vector<std::string> characterIds);
  void SetSelected(const std::string& characterId);
  void FocusOnCharacter(const std::string& characterId, bool animate);
  void SetExpanded(bool expanded, bool animate);
  float GetScrollNormalized() const;
  void SetScrollNormalized(float normalized);

 private:
  void HandleCardClicked(const std::string& characterId);
  core::Behaviour& CreateCard(const Services& services, core::Transform& holder, size_t index);
  void ShowSelection(Group& card, bool isSelected, bool animate) const;

  core::Ref<RewardsScroller> _scroller;
  std::vector<std::string> _options;
  std::vector<core::Ref<Group>> _cards;  // by option; null: not seen yet
  std::string _selectedId;
};

// Opens and closes a part of a column.
void FoldTo(RectTransform& part, float height, bool animate);

}  // namespace ui
