/*
 * Shows a won signature move with its champion, their signature and one or two buttons. The
 * controller looks up the champion who owns the move, lets the view draw the forms that can be
 * shown, and then fills in texts, signature and buttons through the Setup methods. The view only
 * lays things out and passes clicks on as events. The controller decides what they do: close the
 * screen, or open the move's progress first. The signature may appear later than the rest, since
 * its sprite comes from a promise.
 */
#include "ui/screens/rewards/signature_move_reward.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/model/metagame_config_collection.h"
#include "presentation/characters/character_menu_visual.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/rewards/fitted_body.h"
#include "ui/screens/signaturemoves/shards_progress.h"

namespace ui {

using core::Vector2;
using core::Vector3;

namespace {

constexpr Vector2 kCharacterSize{1000, 1330}, kCharacterPlace{0, 130};
constexpr float kShadowScale = 1.7f, kSignature = 430;

// Returns all forms of a champion that can be shown, the one in front first.
std::vector<std::string> FormsOf(const Services& services, const std::string& characterId) {
  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
  const std::string primary(items.ResolvePrimary(characterId));
  const metagame::ItemConfig* second = items.GetSecondaryOf(primary);
  const auto& moves = *services->Configs->SignatureMovesConfig;
  // The form asked for always passes, since the screen is about its move. The other form needs a
  // move of its own, because TitleOf dereferences that config, and a bundle that is already
  // loaded.
  const auto canShow = [&](const std::string& id) {
    return id == characterId || (moves.GetSignatureMoveConfigByCharacterId(id) &&
                                 services->ItemAssets->IsCharacterBundleLoaded(id));
  };
  // Either both forms are shown or just the one asked for. With both, the second form stands in
  // front even if `characterId` is the primary one.
  if (!second || !canShow(primary) || !canShow(second->Id)) return {characterId};
  return {second->Id, primary};
}

// The titles of the moves of all forms shown.
LocalizedString TitleOf(const Services& services, const std::string& characterId) {
  const auto& moves = *services->Configs->SignatureMovesConfig;
  const auto titleOf = [&](const std::string& id) {
    return GetMoveTitle(*moves.GetSignatureMoveConfigByCharacterId(id));
  };
  const std::vector<std::string> forms = FormsOf(services, characterId);
  if (forms.size() == 1) return titleOf(characterId);
  // The two titles are in the same order as the figures, the one in front first.
  return Localizer::Localize("signature_move_dual_title_format",
                             {titleOf(forms[0]).Text, titleOf(forms[1]).Text});
}

}  // namespace

SignatureMoveRewardView& SignatureMoveRewardView::Create(const Services& services,
                                                         std::span<const std::string> characters) {
  auto& view = Canvas::Create("SignatureMoveRewardView").GetObject().Add<SignatureMoveRewardView>();
  theme::CreateBackground(view, Surface({theme::Tone::Violet.dark, theme::Tone::Violet.line}));
  view._body = &FittedBody::Create(view);
  RectTransform& body = *view._body;
  theme::Place(CreateTurningRays(body, 2600, theme::Tone::Violet.light.WithAlpha(0.35f)), kCharacterPlace,
               {2600, 2600});

  // Draws all large shadows first, then the characters, the one in front last.
  const auto stand = [&](const std::string& id, float side, float scale) -> CharacterPicture& {
    // Shadows and figures both come from here, so they wear the same gear and start their taunts
    // together.
    auto& picture = CharacterPicture::Create(body, kCharacterSize * scale);
    theme::RectOf(picture).SetOffset(kCharacterPlace + Vector2{side, 0});
    picture.Setup(LookInOwnGear(services, id)).TriggerTaunt();
    return picture;
  };
  // A single champion stands in the middle. Of two, the first stands at -210 in full size and the
  // second at 210 with 0.9 of that size. Their shadows are farther out, at 1.4 * 210 = 294 on
  // either side.
  const float apart = characters.size() > 1 ? 210 : 0;
  const auto sideOf = [&](size_t i) { return i == 0 ? -apart : apart; };
  // Counting down creates the first champion last. `i-- > 0` compares before it subtracts, so the
  // unsigned index still reaches 0, and an empty list gives no pass at all.
  for (size_t i = characters.size(); i-- > 0;)
    stand(characters[i], 1.4f * sideOf(i), kShadowScale).SetColor(theme::Shade.WithAlpha(0.35f));
  for (size_t i = characters.size(); i-- > 0;) stand(characters[i], sideOf(i), i == 0 ? 1 : 0.9f);

  const auto label = [&](const theme::Lettering& lettering, float y) {
    Text& text = theme::CreateText(body, "", lettering);
    theme::Place(text, {0, y}, {1040, lettering.style.size * 1.25f});
    return &text;
  };
  // The labels start out empty. SetupTexts fills them.
  view._heading = label(theme::GoldTitle(104), 1010);
  view._characterNameText = label(theme::Title(108), -640);
  view._characterTitleText = label(theme::Strong(theme::PaleGold, 50), -738);
  Image& level = theme::Place(theme::CreatePill(body, "", theme::Tone::Gold), {0, -826}, {280, 76});
  view._levelText = &theme::CaptionOf(level);
  return view;
}

// Level 0 is shown as 1 and announced as a new move. Any higher level counts as an improvement, so
// level 2 is shown as 3 under the other heading.
void SignatureMoveRewardView::SetupTexts(const LocalizedString& name, const LocalizedString& title,
                                         int32_t level) {
  Localizer::ApplyLocalization(_characterNameText.Get(), name);
  Localizer::ApplyLocalization(_characterTitleText.Get(), title);
  Localizer::ApplyLocalization(_levelText.Get(), "level_label", {level + 1});
  Localizer::ApplyLocalization(_heading.Get(),
                               level > 0 ? "prize_better_signature_move" : "prize_new_signature_move");
}

// The signature appears beside the knees, as if it were being written.
void SignatureMoveRewardView::SetupSignature(const assets::SpritePromise& sprite) {
  if (!sprite) return;
  constexpr float delay = 0.5f, seconds = 1.1f;
  RectTransform& page = RectTransform::Create("Signature", _body.Get());
  // With the pivot on its left edge, the page grows only to the right.
  page.SetPivot({0, 0.5f});
  page.SetOffset({135, -250});
  page.SetSize({0, kSignature});
  // The mask hides what lies outside the page. The signature keeps its full size and is pinned to
  // the page's left edge, so it stands still while the page uncovers it. At a progress of 0.5, the
  // left 215 of its 430 units are visible.
  page.GetObject().Add<RectMask>();
  Image& signature =
      theme::Pin(theme::CreateIcon(page, ""), {0, 0.5f}, {kSignature / 2, 0}, {kSignature, kSignature});
  // The delay counts from the moment the sprite is there, so slow loading doesn't cut off the
  // start of the writing.
  _loading =
      sprite->OnComplete([page = core::Ref<RectTransform>(&page),
                          image = core::Ref<Image>(&signature)](const std::shared_ptr<Sprite>& loaded) {
        image->sprite = loaded;
        core::Tween::Run(*page, seconds, [page](float progress) {
          page->SetSize({kSignature * progress, kSignature});
        }).Delayed(delay);
      });
}

void SignatureMoveRewardView::SetupButtons(bool enableLearnMore) {
  const auto add = [this](const char* name, std::string_view key, const theme::ButtonStyle& style,
                          float x) -> AnimatedButton& {
    auto& button = theme::CreateButton<AnimatedButton>(*_body, "", style);
    Localizer::ApplyLocalization(&theme::CaptionOf(button), key);
    button.GetObject().name = name;
    return theme::Place(button, {x, -1010}, {490, 160});
  };
  // Two buttons of width 490 at 265 and -265 leave a gap of 40 between them. A single button is
  // centred.
  add("GotIt", "button_got_it", theme::ButtonStyle::Green, enableLearnMore ? 265 : 0)
      .Clicked.Add<&SignatureMoveRewardView::GotItClicked>(this);
  if (enableLearnMore)
    add("LearnMore", "signature_move_learn_more", theme::ButtonStyle::Blue, -265)
        .Clicked.Add<&SignatureMoveRewardView::LearnMoreClicked>(this);
}

static const std::string& CharacterOf(const Services& services, const std::string& moveId) {
  return services->Configs->SignatureMovesConfig->GetSignatureMoveConfig(moveId).CharacterItemId;
}

// The base class is constructed before `_characterId`, so the view can't use that field yet and
// the champion is looked up twice. The list from FormsOf is a temporary. Create may read it but
// mustn't keep the span.
SignatureMoveRewardViewController::SignatureMoveRewardViewController(const Services& services,
                                                                     const std::string& signatureMoveId,
                                                                     bool enableLearnMore)
    : CeremonyViewController(services,
                             SignatureMoveRewardView::Create(
                                 services, FormsOf(services, CharacterOf(services, signatureMoveId)))),
      _characterId(CharacterOf(services, signatureMoveId)) {
  const assets::ItemAssetsFactory& assets = *services->ItemAssets;
  const int32_t level = services->Caches->SignatureMoveCache->GetSignatureMoveLevel(signatureMoveId);
  // A negative level is raised to 0, so such a move is announced as new and shown with level 1.
  TView().SetupTexts(assets.GetItemName(_characterId), TitleOf(services, _characterId), std::max(level, 0));
  TView().SetupSignature(assets.GetCharacterUnlockSignatureSprite(_characterId));
  TView().SetupButtons(enableLearnMore);
  TView().GotItClicked.Add<&SignatureMoveRewardViewController::OnGotIt>(this);
  TView().LearnMoreClicked.Add<&SignatureMoveRewardViewController::OnLearnMore>(this);
}

// The sound waits for the presentation, so building the controller is silent.
void SignatureMoveRewardViewController::Present() { _services->MetagameAudio->PlaySignatureMoveUnlock(); }

// When the player returns from the move's progress, this screen closes, too.
void SignatureMoveRewardViewController::OnLearnMore() {
  // Subscribes before the other screen is presented, so that its dismissal can't be missed.
  ViewControllerDismissed.Add<&SignatureMoveRewardViewController::OnLearned>(this);
  PresentViewController(CreateSignatureMoveShardsProgressViewController(_services, _characterId));
}

std::shared_ptr<SignatureMoveRewardViewController> CreateSignatureMoveRewardViewController(
    const Services& services, const std::string& signatureMoveId, bool enableLearnMore) {
  return core::Make<SignatureMoveRewardViewController>(services, signatureMoveId, enableLearnMore);
}

}  // namespace ui
