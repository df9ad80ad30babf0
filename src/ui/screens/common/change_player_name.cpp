/*
 * Lets a player choose a name, for free or for gems. Present works out the price and a suggested
 * name and passes them to the view, which enables its button only for a name that can be saved.
 * Confirming starts ChangeName, which checks the gems, locks the popup while the request runs, and
 * then either finishes or shows an error and unlocks it. Back and Finish both record that the
 * player has been asked.
 */
#include "ui/screens/common/change_player_name.h"

#include "engine/core/utf8.h"
#include "engine/ui/input_field.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_client.h"
#include "metagame/player/metagame_sync_client.h"
#include "metagame/session_clients.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/kit/form_validation.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/theme/widgets.h"

namespace ui {

namespace {

// Keeps letters and digits only.
std::string Clean(std::string_view name) {
  // Works on whole code points, so a letter that takes several bytes is kept or dropped as one.
  std::u32string kept;
  for (const char32_t character : core::utf8::Characters(name))
    if (IsLetterOrNumber(character)) kept += character;
  return core::utf8::Text(kept);
}

}  // namespace

ChangePlayerNameView& ChangePlayerNameView::Create() {
  auto& view = PopupView::Create<ChangePlayerNameView>("ChangePlayerNameView", "change_name_title");
  Localizer::ApplyLocalization(&view.AddText(""), "change_name_description", {MinNameLength, MaxNameLength});
  InputField& name = CreateTextField(view.Panel(), "Field", "change_name_placeholder");
  // The same test as in Clean, so typed and suggested names follow one rule.
  name.accepts = IsLetterOrNumber;
  name.limit = size_t(MaxNameLength);
  name.Changed.Add<&ChangePlayerNameView::OnValueChanged>(&view);
  view._nameInputField = &name;
  view._freeChanges = &view.AddText("change_name_free_changes", theme::Strong(theme::GainInk, 40).Wrapped());
  view._confirmButton = &view.AddButton("Confirm", "", view.ConfirmClicked, theme::ButtonStyle::Green);
  return view;
}

void ChangePlayerNameView::Setup(std::string_view playerName, int32_t hardCurrencyCost, bool isLastFreeChange,
                                 bool allowSameName) {
  // Keeps the name as it was passed in, before cleaning. If cleaning alters it, the field already
  // differs from the original and can be saved without any typing.
  _originalName = playerName;
  _allowSameName = allowSameName;
  _freeChanges->GetObject().SetActive(isLastFreeChange);
  Text& caption = theme::CaptionOf(*_confirmButton);
  if (hardCurrencyCost > 0)
    caption.SetText("<sprite name=\"gem\"> " + std::to_string(hardCurrencyCost));
  else
    Localizer::ApplyLocalization(&caption, "change_name_save");
  // Cutting comes before cleaning, so dropped characters make the suggestion shorter and aren't
  // replaced by later ones.
  _nameInputField->SetValue(Clean(core::utf8::Prefix(playerName, size_t(MaxNameLength))));
  _nameInputField->Focus();
  // Called directly, so the button is right even if setting the value has raised no change event.
  UpdateConfirmButton();
}

const std::string& ChangePlayerNameView::Name() const { return _nameInputField->Value(); }

void ChangePlayerNameView::SetWaiting(bool isWaiting) {
  _isWaiting = isWaiting;
  UpdateConfirmButton();
}

// The length is counted in UTF-16 units, so a character outside the basic plane counts as two.
// Waiting disables the button but leaves its colour alone; only a name that can't be saved turns
// it grey.
void ChangePlayerNameView::UpdateConfirmButton() {
  const bool isLongEnough = core::utf8::Utf16Length(Name()) >= size_t(MinNameLength);
  const bool canSave = isLongEnough && (_allowSameName || Name() != _originalName);
  _confirmButton->SetInteractable(!_isWaiting && canSave);
  theme::Dress(*_confirmButton, canSave ? theme::ButtonStyle::Green : theme::ButtonStyle::Grey);
}

ChangePlayerNameViewController::ChangePlayerNameViewController(const Services& services,
                                                               std::shared_ptr<IWalletViewController> wallet,
                                                               NameChangeOccasion occasion)
    : PopupViewController(ChangePlayerNameView::Create()),
      _services(services),
      _wallet(std::move(wallet)),
      _occasion(occasion) {
  TView().ConfirmClicked.Add<&ChangePlayerNameViewController::OnConfirm>(this);
  if (_occasion == NameChangeOccasion::Newcomer) TView().SetupCloseButton(false);
}

// With one free change, a count of 0 gives a price of 0, and a count of 1 or more gives the
// configured price.
int32_t ChangePlayerNameViewController::Cost() const {
  const metagame::NameChangeConfig& change = _services->Configs->PacksConfig->NameChange;
  const int32_t changes = _services->Caches->PlayerCache->Profile().NameChangeCount;
  return changes < change.FreeNameChangeCount ? 0 : change.NameChangeCost;
}

std::string ChangePlayerNameViewController::SelectName() const {
  const metagame::MetagamePlayerCache& player = *_services->Caches->PlayerCache;
  // A name that the player chose wins over everything else. Next comes the first provider that is
  // enabled and logged in, with Game Center asked before Google Play. An automatic name isn't
  // suggested, so the field then starts empty.
  if (player.HasSetName()) return player.Name();
  // Suggests the name of the account that the player is logged in with.
  using enum metagame::MetagameSyncProviderType;
  if (_services->Clients)
    for (const auto type : {MetagameSyncProviderGameCenter, MetagameSyncProviderGooglePlay}) {
      const metagame::IMetagameSyncProvider& provider = _services->Clients->Sync->GetProviderByType(type);
      if (provider.IsEnabled() && provider.IsLogged()) return provider.GetUserName();
    }
  return player.HasAutoNamed() ? "" : player.Name();
}

void ChangePlayerNameViewController::Present() {
  // With two free changes and one already made, this is 1, and the note about the last free change
  // appears. Once they are used up it is 0 or less, so the note stays hidden and a price is shown
  // instead.
  const int32_t freeChanges = _services->Configs->PacksConfig->NameChange.FreeNameChangeCount -
                              _services->Caches->PlayerCache->Profile().NameChangeCount;
  if (Cost() > 0) _wallet->AddOnView(TView());
  TView().Setup(SelectName(), Cost(), freeChanges == 1, _occasion != NameChangeOccasion::Profile);
  PopupViewController::Present();
}

// The popup stays until the price has been taken, so that nobody spends the same gems twice.
void ChangePlayerNameViewController::Back() {
  if (_occasion == NameChangeOccasion::Newcomer || TView().IsWaiting()) return;
  // Closing without a new name counts as an answer too.
  MarkSeen();
  PopupViewController::Back();
}

void ChangePlayerNameViewController::MarkSeen() const {
  if (_occasion != NameChangeOccasion::Profile)
    _services->Caches->PlayerCache->SetSeen(
        metagame::MetagamePlayerCache::Seen::AfterSkipTutorialChangeNamePopup);
}

void ChangePlayerNameViewController::Finish() {
  // Set before closing, so that whoever reacts to the close reads the right result from IsNamed.
  _isNamed = true;
  MarkSeen();
  Close();
}

// Takes the name by value, because the coroutine goes on after the call that started it, while the
// player's text field can change.
core::Task<> ChangePlayerNameViewController::ChangeName(std::string name) {
  // Keeping the current name sends no request and costs nothing.
  if (name == _services->Caches->PlayerCache->Name()) co_return Finish();
  // At a price of 50 with 30 gems, 20 are missing. A negative result means that gems are left
  // over.
  if (const int32_t missing = Cost() - _services->Caches->PlayerCache->HardCurrency(); missing > 0) {
    // Once the player has the gems, the change must be confirmed again.
    const GemsPromotion promotion{
        .MissingGems = missing, .Location = "changeName", .Reason = "GemsPromotionForChangeName"};
    co_await OfferGems(this, _services, promotion, _wallet);
    co_return;
  }
  // From here until the answer, the button is disabled and Back does nothing.
  TView().SetWaiting(true);
  metagame::MetagamePlayerClient client = CreatePlayerClient(_services);
  const core::Task<bool> changing = client.ChangePlayerName(name, _occasion != NameChangeOccasion::Newcomer);
  // Waits for the end whatever the outcome, so that a failed request still reaches the code below,
  // which unlocks the popup.
  co_await changing.Ended();
  if (changing.HasSucceeded() && changing.Get()) co_return Finish();
  // An answer of false means that the name was refused; a task that failed gave no answer at all.
  const char* const error = changing.HasSucceeded() ? "change_name_invalid" : "generic_error";
  ShowToast(_services, error);
  TView().SetWaiting(false);
}

std::shared_ptr<ChangePlayerNameViewController> CreateChangePlayerNameViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, NameChangeOccasion occasion) {
  return core::Make<ChangePlayerNameViewController>(services, std::move(wallet), occasion);
}

}  // namespace ui
