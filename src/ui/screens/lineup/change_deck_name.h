#pragma once

#include "engine/core/task.h"
#include "metagame/model/player/name_limits.h"
#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/kit/popup/popup.h"

namespace metagame {
class Deck;
}

namespace ui {

class InputField;

class ChangeDeckNameView : public PopupView {
 public:
  static constexpr int32_t MinNameLength = metagame::kDeckNames.Min, MaxNameLength = metagame::kDeckNames.Max;
  static ChangeDeckNameView& Create(int32_t deckNumber);

  core::Event<> ConfirmClicked;

  void Setup(std::string_view deckName);
  std::string Name() const;  // without spaces at its end
  void SetWaiting(bool isWaiting);

  // Keeps letters, digits and single spaces between them, up to the greatest length.
  static std::string Clean(std::string_view name);

 protected:
  void Update() override { StayAboveKeyboard(80); }

 private:
  void OnValueChanged(const std::string& value);

  core::Ref<InputField> _nameInputField;
  core::Ref<AnimatedButton> _confirmButton;
};

// Renames one of the player's decks.
class ChangeDeckNameViewController final : public PopupViewController<ChangeDeckNameView> {
 public:
  ChangeDeckNameViewController(const Services& services, const metagame::Deck& deck);

 private:
  void OnConfirm() { ChangeName(TView().Name()).Forget(); }
  core::Task<> ChangeName(std::string name);

  const Services _services;
  const int32_t _deckId;
  const std::string _currentDeckName;
};

// Returns the name that the player has given the deck, or else its number.
LocalizedString NameOfDeck(const Services& services, const metagame::Deck& deck);

std::shared_ptr<ChangeDeckNameViewController> CreateChangeDeckNameViewController(const Services& services,
                                                                                 const metagame::Deck& deck);

}  // namespace ui
