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

// Which trophies rankings count: all that a player has, or those won with one champion. Shared by the tabs of
// a league hub.
class CharacterRankingSelection : public core::Object {
 public:
  core::Event<> Changed;

  RankingScope Scope() const { return _scope; }
  bool IsChampions() const { return _scope == RankingScope::Champions; }
  const std::string& SelectedCharacterId() const { return _selectedCharacterId; }
  void SetScope(RankingScope scope);
  void SelectCharacter(const std::string& characterId);
  void EnsureCharacter(const std::string& defaultCharacterId);  // no-op if a champion is chosen

  std::optional<float> Scroll;  // the champions' scroll position; none: not shown yet

 private:
  RankingScope _scope = RankingScope::TotalTrophies;
  std::string _selectedCharacterId;
};

// The champions to choose from: first those that the player owns, then legends, then the others in the
// catalogue's order.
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

// Champions side by side, to choose one of them. The view can be folded away.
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
  std::vector<core::Ref<Group>> _cards;  // by option; null until it scrolls into view
  std::string _selectedId;
};

// Changes the height of a part of a column, to open or close it.
void FoldTo(RectTransform& part, float height, bool animate);

}  // namespace ui
