/*
 * Lets the player rename a deck in a popup, and works out the name to show for a deck. Each change
 * of the field passes through `Clean`, which drops what isn't allowed, and then updates the
 * confirm button. Confirming sends the name to the item client; the popup closes on success, and
 * otherwise shows a toast and lets the player try again.
 */
#include "ui/screens/lineup/change_deck_name.h"

#include "engine/core/utf8.h"
#include "engine/ui/input_field.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "ui/kit/form_validation.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/feature_clients.h"

namespace ui {

// "  My  deck" becomes "My deck": spaces at the start find `kept` empty, and the second space in
// the middle follows another one. One space at the end survives, so that the player can go on to
// type another word; `Name` removes it.
std::string ChangeDeckNameView::Clean(std::string_view name) {
  std::u32string kept;
  for (const char32_t character : core::utf8::Characters(name)) {
    const bool isSpace = character == U' ';
    const bool fits = isSpace ? !kept.empty() && kept.back() != U' ' : IsLetterOrNumber(character);
    if (fits && character < 0x10000) kept += character;
  }
  // Counts whole characters, not bytes, because the text is still UTF-32 here. Cutting the UTF-8
  // text could split a character.
  kept.resize(std::min(kept.size(), size_t(MaxNameLength)));
  return core::utf8::Text(kept);
}

ChangeDeckNameView& ChangeDeckNameView::Create(int32_t deckNumber) {
  auto& view = PopupView::Create<ChangeDeckNameView>("ChangeDeckNameView", "");
  view.SetTitle(Localizer::Localize("change_deck_name_title", {deckNumber}));
  Localizer::ApplyLocalization(&view.AddText(""), "change_name_description", {MinNameLength, MaxNameLength});
  InputField& name = CreateTextField(view.Panel(), "Field", "change_name_placeholder");
  name.Changed.Add<&ChangeDeckNameView::OnValueChanged>(&view);
  view._nameInputField = &name;
  view._confirmButton =
      &view.AddButton("Confirm", "change_name_save", view.ConfirmClicked, theme::ButtonStyle::Green);
  return view;
}

void ChangeDeckNameView::Setup(std::string_view deckName) {
  _nameInputField->SetValue(deckName);
  // Called directly, so the cleaning and the button's state don't depend on `SetValue` raising
  // `Changed`.
  OnValueChanged(_nameInputField->Value());
  _nameInputField->Focus();
}

std::string ChangeDeckNameView::Name() const {
  std::string name = _nameInputField->Value();
  while (name.ends_with(' ')) name.pop_back();
  return name;
}

void ChangeDeckNameView::OnValueChanged(const std::string& value) {
  // Writing back only on a difference also ends the recursion: cleaning a clean name changes
  // nothing.
  if (const std::string cleaned = Clean(value); cleaned != value) _nameInputField->SetValue(cleaned);
  SetWaiting(false);
}

void ChangeDeckNameView::SetWaiting(bool isWaiting) {
  _confirmButton->SetInteractable(!isWaiting && !Name().empty());
}

LocalizedString NameOfDeck(const Services& services, const metagame::Deck& deck) {
  constexpr const char* none = "tournament_deck_number";  // the stored name of new decks; nobody can type it
  if (!deck.Name.empty() && deck.Name != none) return LocalizedString(deck.Name);
  // Tabs count from 0, so the deck in tab 0 is number 1.
  const int32_t number = services->Caches->PlayerInventoryCache->GetDeckTabIndex(deck.Id) + 1;
  return Localizer::Localize(none, {number});
}

ChangeDeckNameViewController::ChangeDeckNameViewController(const Services& services,
                                                           const metagame::Deck& deck)
    : PopupViewController(
          ChangeDeckNameView::Create(services->Caches->PlayerInventoryCache->GetDeckTabIndex(deck.Id) + 1)),
      _services(services),
      _deckId(deck.Id),
      _currentDeckName(NameOfDeck(services, deck).Text) {
  TView().ConfirmClicked.Add<&ChangeDeckNameViewController::OnConfirm>(this);
  TView().Setup(_currentDeckName);
}

core::Task<> ChangeDeckNameViewController::ChangeName(std::string name) {
  // An unnamed deck starts with its numbered name in the field. Confirming that untouched ends
  // here, and the number isn't stored as a name.
  if (name == _currentDeckName) {
    Close();
    co_return;
  }
  TView().SetWaiting(true);
  const core::Task<bool> changing = CreateItemClient(_services)->ChangeDeckName(_deckId, name);
  co_await changing.Ended();
  if (changing.HasSucceeded() && changing.Get()) {
    Close();
    co_return;
  }
  // A request that ran but returned false means the name was refused; one that failed gets the
  // general message.
  const char* const error = changing.HasSucceeded() ? "change_name_invalid" : "generic_error";
  ShowToast(_services, error);
  TView().SetWaiting(false);
}

std::shared_ptr<ChangeDeckNameViewController> CreateChangeDeckNameViewController(const Services& services,
                                                                                 const metagame::Deck& deck) {
  return core::Make<ChangeDeckNameViewController>(services, deck);
}

}  // namespace ui
