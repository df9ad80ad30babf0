/*
 * Plays the ceremony that unveils a new card, title, outfit or champion. A subclass's Create sets
 * up the scene through Build, which starts the routine Play. Play lets light gather, flashes
 * white, calls the subclass's Reveal and, after a further wait, allows the ceremony to be closed.
 * The controller creates the ceremony only when it is presented, and ignores taps until the
 * animation has finished. The subclasses start sounds in Create and Reveal and must stop them in
 * StopSounds, which Dismiss calls.
 */
#include "ui/screens/rewards/unlock_ceremony.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/metagame_config_collection.h"
#include "presentation/characters/character_menu_visual.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/player_title.h"
#include "ui/screens/rewards/fitted_body.h"
#include "ui/screens/rewards/stage_view.h"

namespace ui {

using core::Vector2;
using core::Vector3;

namespace {

// kCardSeconds and kCharacterSeconds are total times that include kAppearance, the time until the
// reveal.
constexpr float kAppearance = 3.36f, kCardSeconds = 4.2f, kCharacterSeconds = 5, kFadeSeconds = 0.25f;
constexpr Vector2 kLight{0, 150};  // where the light gathers, relative to the centre

}  // namespace

assets::Look LookInOwnGear(const Services& services, const std::string& characterId,
                           const std::string& skinId) {
  // This is a copy of the deck's list, so putting the champion in front of the gear leaves the
  // deck as it is.
  std::vector<std::string> worn = services->Caches->PlayerInventoryCache->ActiveDeck().EquippedItemsIds();
  worn.insert(worn.begin(), characterId);
  return services->ItemAssets->GetLook(worn, skinId);
}

// Sets up the layers that both kinds of ceremony share and starts Play.
// NewCharacterTimelinePlayer::Create calls this before it has stored all that Reveal needs. That
// works because Play first waits for `gathering`, so Reveal runs only after Create has returned.
void UnlockCeremony::Build(const Settings& settings, std::shared_ptr<MetagameAudioCollection> audio) {
  _audioPlayer = std::move(audio);
  const theme::Tone& tone = settings.Tone;
  _group = &GetObject().Add<Group>();
  _group->alpha = 0;
  core::TweenTo(*_group, _group->alpha, 1, kFadeSeconds);
  theme::CreateBackground(*this, Surface({tone.dark, tone.line}));

  _body = &FittedBody::Create(*this);
  _rays = &theme::Place(CreateTurningRays(*_body, 2600, tone.light.WithAlpha(0)), kLight, {2600, 2600});
  _ball = &theme::Place(theme::CreateIcon(*_body, "glow"), kLight, {1500, 1500});
  _sparks = &RectTransform::Create("Sparks", _body.Get());
  _sparks->SetOffset(kLight);
  // A brief ceremony halves only the gathering, to 1.68 seconds. The time after the reveal stays
  // the same.
  const float gathering = settings.IsBrief ? kAppearance / 2 : kAppearance;
  Gather(gathering);

  _words = &RectTransform::Create("Words", _body.Get());
  _words->Fill();
  // The words stay hidden until the reveal. Name and subtitle remain empty if Reveal doesn't call
  // ShowName, as with titles and legends, which bring their own lettering.
  _words->GetObject().SetActive(false);
  const auto label = [&](const theme::Lettering& lettering, float y, float height) {
    Text& text = theme::CreateText(*_words, "", lettering);
    theme::Place(text, {0, y}, {1040, height});
    return &text;
  };
  Localizer::ApplyLocalization(label(theme::GoldTitle(116), 975, 150), settings.TitleKey);
  _cardName = label(theme::Title(108), -760, 130);
  _cardSubtitle = label(theme::Strong(theme::PaleGold, 54), -862, 70);
  _tapToContinue = label(theme::Strong(core::Color::White, 50), -1052, 64);
  Localizer::ApplyLocalization(_tapToContinue.Get(), "tap_to_continue");
  _tapToContinue->GetObject().SetActive(false);

  // Created after the body, so it covers everything in there. It starts out transparent and lets
  // touches through.
  _whiteFlash = &theme::CreatePanel(*this, {}, Surface(core::Color::White));
  _whiteFlash->GetRect().Fill();
  _whiteFlash->takesTouches = false;
  _whiteFlash->color.a = 0;
  // A card stays for 4.2 - 3.36 = 0.84 seconds before it can be closed, and a champion for 5 -
  // 3.36 = 1.64. `Seconds` must not be less than kAppearance.
  StartRoutine(Play(gathering, settings.Seconds - kAppearance));
}

// Sparks fly in from all sides, and the ball of light grows.
void UnlockCeremony::Gather(float seconds) {
  // The sparks loop until Play destroys their parent. The last one starts after 17 * 0.09 = 1.53
  // seconds, so it still appears in a brief gathering of 1.68.
  constexpr int count = 18;
  for (int i = 0; i < count; ++i) {
    Image& spark = theme::CreateIcon(*_sparks, i % 3 ? "glow" : "star", i % 3 ? 70 : 54);
    spark.color.a = 0;
    // Turning by this angle each time spreads the sparks evenly and lets successive ones come from
    // very different sides. The distances repeat as 620, 710, 800 and 890.
    const float angle = 2.399963f * float(i), far = 620 + 90 * float(i % 4);  // the golden angle
    const Vector2 from = Vector2{std::cos(angle), std::sin(angle)} * far;
    core::Tween::Run(spark, 0.9f,
                     [from, image = core::Ref<Image>(&spark)](float progress) {
                       image->GetRect().SetOffset(from * (1 - progress));
                       // A spark fades in until a progress of 0.4, where its alpha is 1 - 0.064 =
                       // 0.936, and is gone when it reaches the centre. So its jump back to the
                       // start of the loop can't be seen.
                       image->color.a = std::min(1.f, 2.5f * progress) * (1 - progress * progress * progress);
                     })
        .Eased(core::Ease::InQuad)
        .Delayed(0.09f * float(i))
        .Looped(-1);
  }
  _ball->GetTransform().SetLocalScale(Vector3::One * 0.08f);
  core::Tween::Run(*_ball, seconds, [ball = _ball](float progress) {
    // The square makes the pulse faster and faster. It also lets the ball grow slowly at first:
    // halfway through, its scale is 0.08 + 0.92 * 0.25 = 0.31, varied by up to 12 percent. The
    // easing is linear, because the curve is already in the formula.
    const float beat = 1 + 0.12f * std::sin(progress * progress * 70);
    ball->GetTransform().SetLocalScale(Vector3::One * (0.08f + 0.92f * progress * progress) * beat);
  }).Eased(core::Ease::Linear);
  core::TweenTo(*_rays, _rays->color.a, 0.35f, seconds).Eased(core::Ease::InQuad);
}

core::Routine UnlockCeremony::Play(float gathering, float afterwards) {
  co_await core::Seconds(gathering);
  _sparks->GetObject().Destroy();
  // The flash covers the moment when the sparks vanish and the prize takes their place.
  _whiteFlash->color.a = 1;
  core::TweenTo(*_whiteFlash, _whiteFlash->color.a, 0, 0.5f);
  // The growth must not set the scale any more, as its pulse doesn't end at exactly 1. This has to
  // come before the fade below, which is a tween of the ball, too, and would be killed with it.
  core::Tween::KillAll(*_ball);
  _ball->GetTransform().SetLocalScale(Vector3::One);
  core::TweenTo(*_ball, _ball->color.a, 0.7f, 0.6f);
  _words->GetObject().SetActive(true);
  // Brings the words in front of what Create has added to the body since, such as the stage.
  // Things that Reveal adds come after the words and lie over them.
  _words->SetAsLast();
  _cardName->GetTransform().SetLocalScale(Vector3::One * 1.8f);
  core::TweenLocalScale(_cardName->GetTransform(), Vector3::One, 0.35f).Eased(core::Ease::OutBack);
  Reveal();
  co_await core::Seconds(afterwards);
  // Back refuses to close the ceremony before this point, so the hint to tap appears at the same
  // time.
  _finishedAnimating = true;
  _tapToContinue->GetObject().SetActive(true);
}

void UnlockCeremony::ShowName(const LocalizedString& name, const LocalizedString& subtitle) {
  Localizer::ApplyLocalization(_cardName.Get(), name);
  Localizer::ApplyLocalization(_cardSubtitle.Get(), subtitle);
}

// The sounds are stopped at once, while the picture takes 0.25 seconds to fade. Then the object
// destroys itself, so callers mustn't rely on it after this call.
void UnlockCeremony::Dismiss() {
  StopSounds();
  _group->takesTouches = false;
  core::TweenTo(*_group, _group->alpha, 0, kFadeSeconds).OnEnd([this] { GetObject().Destroy(); });
}

// Makes an object that fills its parent and carries a T. The classes below call it as ui::Create,
// because inside them the plain name finds their own static Create.
template <class T>
static T& Create(theme::Parent parent, std::string name) {
  RectTransform& rect = RectTransform::Create(std::move(name), &parent.transform);
  rect.Fill();
  return rect.GetObject().Add<T>();
}

NewCardTimelinePlayer& NewCardTimelinePlayer::Create(theme::Parent parent, const Services& services,
                                                     BagItemPrizeData data, bool isBrief) {
  auto& ceremony = ui::Create<NewCardTimelinePlayer>(parent, "NewCard");
  ceremony._services = services;
  ceremony._cardData = std::move(data);
  // Refers to the stored data, because `data` has been moved from.
  const BagItemPrizeData& card = ceremony._cardData;
  const bool isTitle = card.IsNewTitle();
  ceremony.Build({PrizeTone(card), isTitle ? "prize_new_title" : "prize_new_card", kCardSeconds, isBrief},
                 services->MetagameAudio);
  // StopSounds makes the same distinction, so change both together. Audio() can be used here
  // because Build has stored the player.
  if (card.IsCharacter())
    ceremony.Audio()->PlayNewCharacterVFX(card.CharacterEventSfx);
  else
    ceremony.Audio()->PlayNewCardVFX();
  return ceremony;
}

// Shows the title as it looks on players. That includes its text, so ShowName isn't needed.
void NewCardTimelinePlayer::ShowTitle(RectTransform& holder) {
  PlayerTitleView& title = PlayerTitleView::Create(holder);
  title.Setup(*_cardData.TitleInfo, false);
  title.LoadArt(_services);
  title.GetTransform().SetLocalScale(Vector3::One * 2.3f);
}

void NewCardTimelinePlayer::ShowCard(RectTransform& holder) {
  CreatePrizeCard(holder, holder.Size(), _cardData, PrizeCardPlace::Bag, Audio());
  // Only prizes of type Card get their rarity as a subtitle. For others the line is cleared.
  const bool hasRarity = _cardData.PrizeType == PrizeTypeEnum::Card;
  const auto rarity = metagame::MetagameItemRarityExtensions::GetNameKey(_cardData.Rarity);
  ShowName(_cardData.Name, hasRarity ? ToUpper(Localizer::Localize(rarity)) : LocalizedString());
}

void NewCardTimelinePlayer::Reveal() {
  RectTransform& holder = RectTransform::Create("Card", &Body());
  holder.SetSize({640, 856});
  holder.SetOffset(kLight);
  _cardData.IsNewTitle() ? ShowTitle(holder) : ShowCard(holder);
  // The holder grows from a fifth of its size, and OutBack lets it overshoot a little before it
  // settles.
  holder.SetLocalScale(Vector3::One * 0.2f);
  core::TweenLocalScale(holder, Vector3::One, 0.45f).Eased(core::Ease::OutBack);
  // Common and rare prizes use the sound of their rarity even if they are characters. Epic and
  // unique ones share a sound, unless they are characters. An unknown rarity stays silent.
  switch (_cardData.Rarity) {
    case metagame::ItemRarity::COMMON: Audio()->PlayCardUnlock(UnlockCardSwitch::Common); break;
    case metagame::ItemRarity::RARE: Audio()->PlayCardUnlock(UnlockCardSwitch::Rare); break;
    case metagame::ItemRarity::EPIC:
    case metagame::ItemRarity::UNIQUE:
      Audio()->PlayCardUnlock(_cardData.IsCharacter() ? UnlockCardSwitch::Character : UnlockCardSwitch::Epic);
      break;
    case metagame::ItemRarity::UNKNOWN: break;
  }
}

void NewCardTimelinePlayer::StopSounds() const {
  Audio()->StopCardUnlock();
  if (_cardData.IsCharacter())
    Audio()->StopNewCharacterVFX();
  else
    Audio()->StopNewCardVFX();
}

NewCharacterTimelinePlayer& NewCharacterTimelinePlayer::Create(theme::Parent parent, const Services& services,
                                                               const std::string& characterId,
                                                               const std::string& skinId) {
  const assets::ItemAssetsFactory& assets = *services->ItemAssets;
  const assets::CharacterItemAsset& character = assets.GetCharacterItemAsset(characterId);
  // An outfit for a legendary champion is celebrated as an outfit, in violet and without the
  // legend's lettering.
  const bool isSkin = !skinId.empty(), isLegend = character.IsLegendary && !isSkin;
  auto& ceremony = ui::Create<NewCharacterTimelinePlayer>(parent, "NewCharacter");
  ceremony.Build({isLegend ? theme::Tone::Gold : theme::Tone::Violet,
                  isSkin ? "prize_new_skin" : "prize_new_character", kCharacterSeconds},
                 services->MetagameAudio);

  if (isLegend) {
    // A copy, so the changes below don't reach the asset.
    assets::LegendsUnlockCharacterData legend = character.LegendsUnlockCharacterData;
    // The asset's surname is in Latin letters, and decides the layout. The surname shown is in the player's
    // language.
    if (legend.HasLongLayout()) legend.SignaturePositioning = assets::SignaturePositioning::AlignRight;
    // The space belongs to the prefix, so "Nova" and "Nova Storm" leave "Storm". If the full name
    // doesn't begin with the first name, as in languages that put the surname first, the asset's
    // surname stays.
    const std::string first = assets.GetItemName(characterId).Text + " ",
                      full = Localizer::Localize(character.ItemFullNameKey).Text;
    if (full.starts_with(first)) legend.Surname = full.substr(first.size());
    ceremony._legend = std::make_shared<assets::LegendsUnlockCharacterData>(std::move(legend));
  }
  if (isSkin)
    ceremony._subtitle = assets.GetSkinName(skinId);
  else
    ceremony._subtitle = Localizer::Localize(character.CharacterPlayStyleKey);
  // A champion with their own music gets their own sound event, and Reveal leaves out the usual
  // unlock sound. Outfits never count here.
  ceremony._hasOwnMusic = !isSkin && assets.IsCeremonyCharacter(characterId);
  if (ceremony._hasOwnMusic) ceremony._eventSfx = character.LegendsUnlockCharacterData.EventSfx;
  ceremony.Audio()->PlayNewCharacterVFX(ceremony._eventSfx);

  // Created before the stage, so it lies behind it. Reveal gives it its picture.
  ceremony._shadow = &theme::CreatePanel(ceremony.Body(), {}, Surface(core::Color::Clear));
  ceremony._shadow->takesTouches = false;
  StageView& stage = StageView::Create(ceremony.Body());
  ceremony._stage = &stage;
  stage.Stage().SetLocalRotation(core::Quaternion::Euler(0, 180, 0));  // puts the sun behind the camera
  std::vector<std::string> ids{characterId};
  const metagame::ItemConfig* linked =  // outfits are for one form only
      character.IsDualCharacter && !isSkin ? services->Configs->ItemsConfig->GetSecondaryOf(characterId)
                                           : nullptr;
  if (linked) ids.push_back(linked->Id);
  for (size_t i = 0; i < ids.size(); ++i) {
    auto& visual =
        presentation::CharacterMenuVisual::Create(LookInOwnGear(services, ids[i], skinId), &stage.Stage());
    // Two champions stand at x = 0.5 and -0.5. The camera looks back along z, so the first one
    // appears on the left, where ShowLegend writes the first name.
    visual.GetTransform().SetLocalPosition({linked ? 0.5f - float(i) : 0.f, 0, 0});
    visual.GetTransform().SetLocalRotation(core::Quaternion::Identity);
    ceremony._characters.emplace_back(&visual);
    ceremony._names.push_back(assets.GetItemName(ids[i]));
  }
  render::Camera& camera = stage.Camera();
  camera.fieldOfView = 26;
  // With two champions the camera moves back from 6.6 to about 10.7 and up from 1.3 to about 2.1.
  // That is still well within the stage's far plane of 20.
  const float distance = linked ? 1.62f : 1;  // far enough to show both completely
  camera.GetTransform().SetLocalPosition(Vector3{0, 1.3f, 6.6f} * distance);
  camera.GetTransform().SetLocalRotation(core::Quaternion::Euler(3, 180, 0));
  // Stage and shadow stay off while the light gathers, so the champions aren't seen before Reveal.
  stage.GetObject().SetActive(false);
  ceremony._shadow->GetObject().SetActive(false);
  return ceremony;
}

void NewCharacterTimelinePlayer::Reveal() {
  _legend ? ShowLegend() : ShowName(_names.front(), _subtitle);
  _stage->GetObject().SetActive(true);
  _shadow->GetObject().SetActive(true);
  // The shadow is the stage's own picture, tinted dark and drawn larger. It follows the champions'
  // movements without being rendered separately.
  _shadow->texture = _stage->Camera().targetTexture;
  _shadow->color = theme::Shade.WithAlpha(0.35f);
  theme::Place(*_shadow, {0, -560}, FittedBody::Size * 2.1f);
  Taunt(0);
  constexpr float feetOverName = 120;
  RectTransform& place = theme::RectOf(*_stage);
  place.SetOffset({0, feetOverName});
  place.SetLocalScale(Vector3::One * 0.8f);
  core::TweenLocalScale(place, Vector3::One, 0.4f).Eased(core::Ease::OutBack);
  if (!_hasOwnMusic) Audio()->PlayCardUnlock(UnlockCardSwitch::Character);
}

// Shows the champion's name in their own colours, and their autograph.
void NewCharacterTimelinePlayer::ShowLegend() {
  RectTransform& words = RectTransform::Create("Legend", &Body());
  words.Fill();
  const auto write = [&](const LocalizedString& text, const theme::Lettering& lettering, Vector2 at,
                         float width) {
    Text& label =
        theme::Place(theme::CreateText(words, "", lettering), at, {width, 1.25f * lettering.style.size});
    Localizer::ApplyLocalization(&label, text);
  };
  const auto sign = [&](Vector2 at, float size) {
    theme::Place(theme::CreateIcon(words, _legend->SignatureMaterial), at, {size, size});
  };
  const auto written = [&](float size) {
    theme::Lettering lettering = theme::GoldTitle(size);
    // Champions without a gradient of their own keep the gold lettering.
    if (const core::Gradient& own = _legend->CharacterFirstNameMaterial; !own.Colors().empty())
      lettering.look.fill = Fill::Of(own);
    return lettering;
  };
  const auto surname = [](float size) { return theme::Title(size).Capitals(); };
  const LocalizedString its(_legend->Surname);

  // Chooses one of three layouts. Two names of width 500 at -270 and 270 leave 40 between them,
  // with the shared surname and one signature below.
  if (_names.size() > 1) {  // each name below its champion
    write(_names[0], written(110), {-270, -735}, 500);
    write(_names[1], written(110), {270, -735}, 500);
    write(its, surname(84), {0, -850}, 1000);
    sign({0, -950}, 300);
  } else if (_legend->HasLongLayout()) {
    // The first name reaches from -500 to 100 and the signature from 120 to 500, so they fit side
    // by side. The long surname gets a line to itself.
    write(_names[0], written(130), {-200, -745}, 600);
    sign({310, -745}, 380);
    write(its, surname(120), {0, -900}, 1040);
  } else {
    write(_names[0], written(150), {0, -735}, 1000);
    write(its, surname(84), {0, -860}, 1000);
    sign({0, -955}, 300);
  }
  words.SetLocalScale(Vector3::One * 1.8f);
  core::TweenLocalScale(words, Vector3::One, 0.35f).Eased(core::Ease::OutBack);
}

// Champions with two forms taunt in one form after the other.
void NewCharacterTimelinePlayer::Taunt(size_t index) {
  // Ends the chain: with two champions the calls are Taunt(0), Taunt(1) and Taunt(2), and the last
  // does nothing.
  if (index >= _characters.size()) return;
  // The callback may come after the ceremony has been destroyed, so it holds a Ref and tests it
  // instead of capturing `this`.
  _characters[index]->TriggerTaunt([self = core::Ref<NewCharacterTimelinePlayer>(this), index] {
    if (self) self->Taunt(index + 1);
  });
}

void NewCharacterTimelinePlayer::StopSounds() const {
  // Stops both sounds in every case, although Reveal plays the unlock sound only for champions
  // without their own music.
  Audio()->StopCardUnlock();
  Audio()->StopNewCharacterVFX();
}

UnlockCeremonyView& UnlockCeremonyView::Create() {
  auto& view = Canvas::Create("UnlockCeremonyView").GetObject().Add<UnlockCeremonyView>();
  // The touch area belongs to the view and not to the ceremony, so it is there before the ceremony
  // exists. It passes clicks on through the view's event.
  CreateTouchButton(view).Clicked.Add<&UnlockCeremonyView::Clicked>(&view);
  return view;
}

UnlockCeremonyViewController::UnlockCeremonyViewController(const Services& services, Start start)
    : CeremonyViewController(services, UnlockCeremonyView::Create()), _start(std::move(start)) {
  TView().Clicked.Add<&UnlockCeremonyViewController::Back>(this);
}

void UnlockCeremonyViewController::Present() {
  if (_ceremony) return;  // shown again, after a screen on top has closed
  _services->MetagameAudio->DimMusic();
  // Created only now and not in the constructor, because a ceremony starts its animation and
  // sounds as soon as it is created.
  _ceremony = &_start(TView());
  // Below the touch area, which must receive all clicks.
  _ceremony->GetTransform().SetAsFirst();
}

void UnlockCeremonyViewController::Back() {
  // Ignores taps before the ceremony exists and while it is still animating, so the reveal can't
  // be skipped.
  if (!_ceremony || _ceremony->IsAnimating()) return;
  _ceremony->Dismiss();
  SelfDismiss();
}

void UnlockCeremonyViewController::Destroy() {
  // Undoes the dimming from Present. It is done here so that the music also returns if the screen
  // goes away without a tap.
  if (_services) _services->MetagameAudio->UnDimMusic();
  CeremonyViewController::Destroy();
}

std::shared_ptr<UnlockCeremonyViewController> CreateNewCardViewController(const Services& services,
                                                                          BagItemPrizeData data) {
  // The lambda owns the prize data, because it runs only when the screen is presented. Each call
  // passes a copy on.
  return core::Make<UnlockCeremonyViewController>(
      services, [services, data = std::move(data)](theme::Parent parent) -> UnlockCeremony& {
        return NewCardTimelinePlayer::Create(parent, services, data);
      });
}

std::shared_ptr<UnlockCeremonyViewController> CreateNewCharacterViewController(const Services& services,
                                                                               const std::string& characterId,
                                                                               const std::string& skinId) {
  // Copies both ids, since the caller's strings may be gone by the time the screen is presented.
  return core::Make<UnlockCeremonyViewController>(services, [=](theme::Parent parent) -> UnlockCeremony& {
    return NewCharacterTimelinePlayer::Create(parent, services, characterId, skinId);
  });
}

}  // namespace ui
