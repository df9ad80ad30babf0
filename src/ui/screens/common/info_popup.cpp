/*
 * Turns named records into popups with a title, an optional picture, paragraphs and an optional
 * button. The factory functions look a record up, check that it suits the kind of popup asked for,
 * and throw core::Argument if it doesn't. The controller then builds the view from the record and
 * runs its action when the button is clicked. Records come from the game's own file, which is read
 * once, or from a bundle, which takes precedence where one is given.
 */
#include "ui/screens/common/info_popup.h"

#include "assets/bundles/asset_bundle_wrapper.h"
#include "engine/core/error.h"
#include "engine/core/fields.h"
#include "engine/core/resources.h"
#include "ui/kit/animated_button.h"
#include "ui/screens/common/scene_picture.h"
#include "ui/theme/widgets.h"

// These keys are the names that the JSON records use, so they must change together with
// Popups.json.
FIELDS(ui::PopupRecord, {"Title", &R::Title}, {"Picture", &R::Picture}, {"Button", &R::Button},
       {"Text", &R::Text})

namespace ui {

namespace {

using Records = std::map<std::string, PopupRecord, std::less<>>;

// Returns null for an unknown name. The map is read at the first call and never changes
// afterwards, so the returned pointer stays valid. The transparent std::less<> allows a search by
// string_view without making a string.
const PopupRecord* FindRecord(std::string_view name) {
  static const Records records =
      json::Read<Records>(json::Parse(core::Resources::Text("Popups").value(), "Popups.json"), json::Strict);
  const auto found = records.find(name);
  return found == records.end() ? nullptr : &found->second;
}

// An asset in the bundle hides the game's record of the same name, even if the asset has a button:
// the result is then empty, with no second try. The record is returned as a copy, since the loaded
// asset may go away with the local pointer to it.
std::optional<PopupRecord> FindRecordWithoutButton(std::string_view name,
                                                   assets::AssetBundleWrapper& assetBundle) {
  const auto asset = assetBundle.LoadAsset<PopupRecord>(name);
  const PopupRecord* const record = asset ? asset.get() : FindRecord(name);
  return record && record->Button.empty() ? std::optional(*record) : std::nullopt;
}

}  // namespace

InfoPopupView& InfoPopupView::Create(std::string_view name, const PopupRecord& record,
                                     Localizer::Tokens tokens) {
  auto& view = PopupView::Create<InfoPopupView>(std::string(name), record.Title);
  if (!record.Picture.empty()) {
    Image& stage = theme::CreateStage(view.Panel(), {873, 380}, theme::CardSurface(theme::Tone::Common));
    // A scene fills the stage by itself. Any other picture is a small icon, so rays and a glow are
    // put behind it first.
    if (IsScene(record.Picture)) {
      theme::CreateIcon(stage, record.Picture).GetRect().Fill();
    } else {
      theme::CreateIcon(stage, "rays", 1000).color = core::Color::White.WithAlpha(0.25f);
      theme::CreateIcon(stage, "glow", 520);
      theme::CreateIcon(stage, record.Picture, 270);
    }
  }
  // Each key becomes a paragraph of its own, and all of them get the same tokens.
  for (const std::string& key : record.Text)
    Localizer::ApplyLocalization(&view.AddText(""), Localizer::Localize(key, tokens));
  if (!record.Button.empty())
    view.AddButton("Action", record.Button, view.ActionClicked, theme::ButtonStyle::Green).SoundType =
        ButtonSoundType::Confirm;
  view.CloseOnBackgroundTouch();
  return view;
}

InfoPopupViewController::InfoPopupViewController(std::string_view name, const PopupRecord& record,
                                                 Localizer::Tokens tokens, std::function<void()> action)
    : PopupViewController(InfoPopupView::Create(name, record, tokens)), _action(std::move(action)) {
  // The view knows nothing of the action. It raises ActionClicked, and OnAction passes the action
  // to Close.
  TView().ActionClicked.Add<&InfoPopupViewController::OnAction>(this);
}

std::shared_ptr<InfoPopupViewController> CreateBasicInfoPopupViewController(std::string_view name,
                                                                            Localizer::TokenList tokens) {
  const PopupRecord* record = FindRecord(name);
  if (!record) throw core::Argument("There is no popup " + std::string(name));
  return core::Make<InfoPopupViewController>(name, *record, Localizer::Tokens(tokens.begin(), tokens.size()));
}

std::shared_ptr<InfoPopupViewController> CreateSingleActionPopupViewController(std::string_view name,
                                                                               std::function<void()> action) {
  const PopupRecord* record = FindRecord(name);
  // A record without a button is refused, because the view would offer nothing to click and the
  // action could never run.
  if (!record || record->Button.empty())
    throw core::Argument("Cannot create single action popup for prefab " + std::string(name) +
                         ". Missing SingleActionPopupView component!");
  return core::Make<InfoPopupViewController>(name, *record, Localizer::Tokens(), std::move(action));
}

std::shared_ptr<InfoPopupViewController> CreateNoActionPopupViewController(
    std::string_view name, assets::AssetBundleWrapper& assetBundle) {
  // A local copy is enough, because the controller reads the record only while it builds the view.
  const auto record = FindRecordWithoutButton(name, assetBundle);
  if (!record)
    throw core::Argument("Cannot create no action popup for prefab " + std::string(name) +
                         " and assetbundle " + assetBundle.BundleName() +
                         ". Missing NoActionPopupView component!");
  return core::Make<InfoPopupViewController>(name, *record);
}

// Makes the same lookup as CreateNoActionPopupViewController, so both agree on a name. Ask here
// first to avoid the exception.
bool CanCreateNoActionPopup(std::string_view name, assets::AssetBundleWrapper& assetBundle) {
  return FindRecordWithoutButton(name, assetBundle).has_value();
}

}  // namespace ui
