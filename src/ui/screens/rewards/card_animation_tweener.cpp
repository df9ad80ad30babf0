/*
 * Shows one prize coming out of a bag: a light or a fan of coins flies to the card's place, then
 * the card pops up with its name, rarity and amount. `Create` builds the parts, `Play` starts the
 * flight, and `Update` runs one phase at a time: flight, then fading out once dismissed, else the
 * steps for wildcards that don't fit the inventory. Those steps go from the wildcard to a cracking
 * block and on to the replacement card, moved by time or by `TryAdvanceCapReveal`. `_elapsedTime`
 * serves both flight and fade, so it is set to zero in between.
 */
#include "ui/screens/rewards/card_animation_tweener.h"

#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/item_names.h"
#include "ui/cards/wildcards.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/rewards/coin_fan.h"

namespace ui {

using core::Vector2;
using core::Vector3;
using metagame::ItemRarity;

namespace {

// Seconds
constexpr float kAnimationTime = CoinFan::Seconds;
constexpr float kDismissDelay = 0.15f, kFade = 1.f / 3;
// Left alone, the steps for a full inventory take 6 seconds: 1.2 for the wildcard, 3 for the
// cracks, 1.2 of rest and 0.6 of swelling before the swap.
constexpr float kCapStageHold = 1.2f, kCrackHold = 3, kSwap = 0.6f;

}  // namespace

CardAnimationTweener& CardAnimationTweener::Create(theme::Parent parent,
                                                   std::shared_ptr<MetagameAudioCollection> audio) {
  RectTransform& rect = RectTransform::Create("Prize", &parent.transform);
  rect.Fill();
  auto& card = rect.GetObject().Add<CardAnimationTweener>();
  card._audioPlayer = std::move(audio);
  card._canvasGroup = &rect.GetObject().Add<Group>();
  card._canvasGroup->takesTouches = false;
  card._rays = &theme::Place(CreateTurningRays(rect, 1500, core::Color::Clear), CardPlace, {1500, 1500});
  card._ball = &theme::CreateIcon(rect, "glow", 420);
  card._ball->GetObject().name = "Light";

  card._cardHolder = &RectTransform::Create("Card", &rect);
  card._cardHolder->SetSize(CardSize);
  card._cardHolder->SetOffset(CardPlace);
  card._flash = &theme::Place(theme::CreateIcon(rect, "glow"), CardPlace, {1700, 1700});
  card._flash->color = core::Color::Clear;

  const auto label = [&](const theme::Lettering& lettering, float y, float height) {
    Text& text = theme::CreateText(rect, "", lettering);
    theme::Place(text, {0, y}, {1040, height});
    return &text;
  };
  card._labelName = label(theme::Title(80), NameHeight, 96);
  card._labelName->GetObject().name = "Name";
  card._labelRarity = label(theme::Number(50), 722, 64);
  card._cardReceivedAmount = label(theme::Number(130), -48, 140);
  return card;
}

void CardAnimationTweener::Play(Vector2 startPosition, BagItemPrizeData prize, std::optional<float> ground) {
  _cardData = std::move(prize);
  _startPosition = startPosition;
  _ground = ground;
  _isPlaying = true;
  const theme::Tone& tone = PrizeTone(_cardData);
  _ball->color = core::Lerp(tone.light, core::Color::White, 0.5f);
  // The rays get their colour now but stay invisible until `ShowCard` fades them in.
  _rays->color = core::Lerp(tone.light, core::Color::White, 0.5f).WithAlpha(0);
  if (_cardData.PrizeType == PrizeTypeEnum::Currency) {
    const bool areGems = _cardData.ItemID == metagame::RewardIds::kHardCurrencyRewardId;
    _coins = &CoinFan::Create(*this, areGems ? "gem" : "coin", startPosition, CardPlace);
    // The fan takes the light's place among the children, and the light is switched off, as coins
    // fly instead of it.
    _coins->GetTransform().SetSiblingIndex(_ball->GetTransform().SiblingIndex());
    _ball->GetObject().SetActive(false);
  }
  // Places the light at its start at once, without waiting for the first `Update`.
  Fly();
  if (_audioPlayer) PlayAppearanceSound();
}

// Places the light out of which the card comes.
void CardAnimationTweener::Fly() {
  // `way` is fast at first and slows towards the card, while the sideways swing is zero at both
  // ends. Halfway through, the light has gone 0.875 of the way, is 150 to the right and has a
  // scale of 0.925.
  const float t = _elapsedTime / kAnimationTime, way = 1 - (1 - t) * (1 - t) * (1 - t);
  const Vector2 swing{150 * std::sin(t * core::kPi), 0};
  _ball->GetRect().SetOffset(core::Lerp(_startPosition, CardPlace, way) + swing);
  _ball->GetTransform().SetLocalScale(Vector3::One * core::Lerp(0.35f, 1.5f, t));
}

void CardAnimationTweener::PlayAppearanceSound() const {
  if (_cardData.PrizeType == PrizeTypeEnum::String) {
    if (_cardData.ItemID != metagame::ItemConfigCollection::ROOKIE_STRING_ID) _audioPlayer->PlayStringVFX();
    return;
  }
  // A booster that meets a full inventory makes no sound here, nor do prizes other than strings
  // and boosters.
  if (_cardData.PrizeType != PrizeTypeEnum::Booster || _cardData.Cap) return;
  if (_cardData.BoosterType == match::BoosterType::ENERGY_DRINK) return _audioPlayer->PlayBoosterVFX();
  _audioPlayer->PlayCardReveal(_cardData.IsWildcard() ? RevealCardSwitch::Epic : RevealCardSwitch::Common);
}

// The order of the checks matters: a dismissed card returns before `AdvanceCap`, so its steps
// stand still while it fades.
void CardAnimationTweener::Update() {
  const float seconds = core::Time::Delta();
  if (_isPlaying) {
    _elapsedTime += seconds;
    return _forceReveal || _elapsedTime >= kAnimationTime ? RevealCard() : Fly();
  }
  if (_shouldDismiss) {
    _elapsedTime += seconds;
    // The value is above 1 during the delay and is clamped, so the card stays solid for 0.15
    // seconds and is gone after about 0.48. The object then destroys itself.
    _canvasGroup->alpha = core::Clamp01(1 - (_elapsedTime - kDismissDelay) / kFade);
    if (_canvasGroup->alpha <= 0) GetObject().Destroy();
    return;
  }
  if (_capStage != CapRevealStage::None) AdvanceCap(seconds);
}

void CardAnimationTweener::RevealCard() {
  _isPlaying = false;
  _elapsedTime = 0;
  // If the flight was cut short, its sound may still be playing. It has to stop before the reveal
  // sound starts, because `StopCardReveal` would otherwise end the new sound too.
  if (_forceReveal && _audioPlayer) {
    if (_cardData.PrizeType == PrizeTypeEnum::String) _audioPlayer->StopStringVFX();
    if (_cardData.PrizeType == PrizeTypeEnum::Booster) _audioPlayer->StopCardReveal();
  }
  PlayCardRevealSound();
  _ball->GetObject().SetActive(false);
  if (_coins) _coins->Rest(_ground);
  // With a full inventory the card first shows the granted amount, and the steps that follow
  // explain the rest.
  ShowCard(_cardData, _cardData.Cap ? _cardData.Cap->GrantedAmount : _cardData.Quantity);
  if (_cardData.Cap) EnterCapStage(CapRevealStage::Wildcard);
}

void CardAnimationTweener::ShowCard(const BagItemPrizeData& prize, int32_t amount) {
  // This runs a second time when a replacement is shown, so the earlier card has to go first. The
  // holder stays and carries the animation for both.
  if (_card) _card->GetObject().Destroy();
  _card = &CreatePrizeCard(*_cardHolder, CardSize, prize, PrizeCardPlace::Bag, _audioPlayer);
  _cardHolder->SetLocalScale(Vector3::One * 0.35f);
  core::TweenLocalScale(*_cardHolder, Vector3::One, 0.36f).Eased(core::Ease::OutBack);
  _flash->color = core::Color::White;
  // The flash starts at full white and fades, which covers the moment the card appears or is
  // swapped.
  core::TweenTo(*_flash, _flash->color.a, 0, 0.4f);
  core::TweenTo(*_rays, _rays->color.a, 0.55f, 0.4f);

  Localizer::ApplyLocalization(_labelName.Get(), prize.Name);
  // The second label holds the rarity of a card or the word for strings. For other prizes it is
  // hidden, though its text is still set.
  const bool hasRarity = prize.PrizeType == PrizeTypeEnum::Card && prize.Rarity != ItemRarity::UNKNOWN;
  _labelRarity->GetObject().SetActive(hasRarity || prize.PrizeType == PrizeTypeEnum::String);
  Localizer::ApplyLocalization(
      _labelRarity.Get(),
      hasRarity
          ? ToUpper(Localizer::Localize(metagame::MetagameItemRarityExtensions::GetNameKey(prize.Rarity)))
          : Localizer::Localize("prize_strings"));
  _labelRarity->look.fill = PrizeTone(prize).light;
  // Items are counted with "x", other prizes are added with "+". A title has no amount, so its
  // label is hidden.
  const bool isAdded = !prize.IsItem() && prize.PrizeType != PrizeTypeEnum::Title;
  _cardReceivedAmount->GetObject().SetActive(prize.PrizeType != PrizeTypeEnum::Title);
  _cardReceivedAmount->SetText((isAdded ? "+" : "x") + core::FormatNumber(amount, "N0"));
  _cardReceivedAmount->GetTransform().SetLocalScale(Vector3::One * 0.5f);
  core::TweenLocalScale(_cardReceivedAmount->GetTransform(), Vector3::One, 0.3f)
      .Delayed(0.12f)
      .Eased(core::Ease::OutBack);
}

void CardAnimationTweener::PlayCardRevealSound() const {
  if (!_audioPlayer) return;
  // The kind of prize goes before its rarity: strings and boosters share one sound, and a
  // character has its own whatever its rarity. Only then does the rarity choose, with nothing
  // played for an unknown one.
  if (_cardData.PrizeType == PrizeTypeEnum::String || _cardData.PrizeType == PrizeTypeEnum::Booster)
    return _audioPlayer->PlayCardReveal(RevealCardSwitch::String);
  if (_cardData.IsCharacter()) return _audioPlayer->PlayCardReveal(RevealCardSwitch::Character);
  switch (_cardData.Rarity) {
    case ItemRarity::COMMON: return _audioPlayer->PlayCardReveal(RevealCardSwitch::Common);
    case ItemRarity::RARE: return _audioPlayer->PlayCardReveal(RevealCardSwitch::Rare);
    case ItemRarity::EPIC:
    case ItemRarity::UNIQUE: return _audioPlayer->PlayCardReveal(RevealCardSwitch::Epic);
    case ItemRarity::UNKNOWN: return;
  }
}

// The wildcards show first, then the full inventory that blocks them, then what the player gets instead.
void CardAnimationTweener::EnterCapStage(CapRevealStage stage) {
  _capStage = stage;
  _capStageTimer = kCapStageHold;
  if (stage == CapRevealStage::Blocked) {
    _crackTime = 0;
    // The block is a child of the card's holder, so it shakes and swells with the card. It starts
    // invisible.
    _block = &theme::CreatePanel(*_cardHolder, {}, Surface(theme::Shade.WithAlpha(0.78f), 30));
    _block->GetRect().Fill(8, 8, 8, 8);
    _block->GetObject().Add<Group>();
    _cracks = &theme::CreateIcon(*_block, "cracks", 460);
    theme::Place(theme::CreateIcon(*_block, "lock"), {0, 96}, {170, 170});
    _inventoryNumber = &theme::CreateText(
        *_block, FormatWildcardCap(_cardData.Cap->CapWallet, _cardData.Cap->CapMax, ""), theme::Number(92));
    theme::Place(*_inventoryNumber, {0, -62}, {420, 100});
    Text& full = theme::CreateText(*_block, "", theme::Strong(theme::PaleGold, 46).Wrapped());
    theme::Place(full, {0, -186}, {400, 130});
    Localizer::ApplyLocalization(&full, "wildcard_cap_inventory_full_label");
    ShowBlock(0);
  }
  if (!_audioPlayer) return;
  if (stage == CapRevealStage::Blocked) _audioPlayer->PlayWildcardCapUnlock();
  // Picks up the sound that `Crack` paused when the cracks were complete.
  if (stage == CapRevealStage::Final) _audioPlayer->ResumeWildcardCapUnlock();
}

void CardAnimationTweener::ShowBlock(float strength) {
  // The panel is solid at a sixth of the strength, after 0.5 seconds, and that is when the cracks
  // begin to show: 1.2 / 6 - 0.2 is 0.
  _block->GetObject().Get<Group>()->alpha = core::Clamp01(strength * 6);
  _cracks->color.a = 0.4f * core::Clamp01(strength * 1.2f - 0.2f);  // faint, as text lies over them
}

void CardAnimationTweener::Crack(float seconds) {
  // The cap keeps the strength at 1 or less and lets a skip pass the whole time at once. Both
  // callers stop calling once the cracks are complete, so the sound is paused only once.
  _crackTime = std::min(kCrackHold, _crackTime + seconds);
  ShowBlock(_crackTime / kCrackHold);
  if (_crackTime >= kCrackHold && _audioPlayer) _audioPlayer->PauseWildcardCapUnlock();
}

void CardAnimationTweener::AdvanceCap(float seconds) {
  switch (_capStage) {
    case CapRevealStage::None: return;
    case CapRevealStage::Wildcard:
      _capStageTimer -= seconds;
      if (_capStageTimer <= 0) EnterCapStage(CapRevealStage::Blocked);
      return;
    case CapRevealStage::Blocked: {
      // Once the cracks are complete, the block rests for the hold time before the final step.
      if (_crackTime >= kCrackHold) {
        _capStageTimer -= seconds;
        if (_capStageTimer <= 0) EnterCapStage(CapRevealStage::Final);
        return;
      }
      Crack(seconds);
      const float strength = _crackTime / kCrackHold;
      // The shake grows with the square of the strength: at most 0.6 degrees halfway and 2.5 at
      // the end.
      _cardHolder->SetLocalRotation(
          core::Quaternion::Euler(0, 0, 2.5f * strength * strength * std::sin(_crackTime * 46)));
      return;
    }
    case CapRevealStage::Final:
      _crackTime += seconds;
      // `_crackTime` enters this step at `kCrackHold`, so the fraction starts at 0 and the card
      // swells to 1.16 in 0.6 seconds.
      _cardHolder->SetLocalScale(Vector3::One * core::Lerp(1, 1.16f, (_crackTime - kCrackHold) / kSwap));
      if (_crackTime >= kCrackHold + kSwap) RevealCapConvertedCard();
  }
}

// Skips one step for each call and returns whether there was one to skip. From the first step it
// takes four calls: show the block, complete the cracks, start the final step, show the
// replacement.
bool CardAnimationTweener::TryAdvanceCapReveal() {
  switch (_capStage) {
    case CapRevealStage::None: return false;
    case CapRevealStage::Wildcard: EnterCapStage(CapRevealStage::Blocked); return true;
    case CapRevealStage::Blocked:
      if (_crackTime >= kCrackHold)
        EnterCapStage(CapRevealStage::Final);
      else
        Crack(kCrackHold);
      return true;
    case CapRevealStage::Final:
      // The final step was cut short, so its sound has to be stopped here.
      if (_audioPlayer) _audioPlayer->StopWildcardCapUnlock();
      RevealCapConvertedCard();
      return true;
  }
  return false;
}

void CardAnimationTweener::RevealCapConvertedCard() {
  // Leaving the steps first keeps `Update` from touching the block once it is destroyed.
  _capStage = CapRevealStage::None;
  _block->GetObject().Destroy();
  // The shake stops at whatever angle it had last, so the holder is set straight for the next
  // card.
  _cardHolder->SetLocalRotation(core::Quaternion::Identity);
  const BagItemPrizeData::CapConversion& cap = *_cardData.Cap;
  // Without a replacement card the player is shown coins. If the amount is zero, the wildcard's
  // card stays.
  const BagItemPrizeData instead = cap.ConvertedCardPrize
                                       ? *cap.ConvertedCardPrize
                                       : PrizeDataFactory::CreateCoinPrizeData(cap.ConvertedGoldAmount);
  if (instead.Quantity > 0) ShowCard(instead, instead.Quantity);
}

void CardAnimationTweener::Dismiss() {
  // A card still in flight is revealed first. This ends the flight, which `Update` would otherwise
  // put before the fade.
  if (_isPlaying) RevealCard();
  _shouldDismiss = true;
  _elapsedTime = 0;
  // The rays go out during the delay, before the rest starts to fade.
  core::TweenTo(*_rays, _rays->color.a, 0, kDismissDelay);
  if (!_audioPlayer) return;
  _audioPlayer->StopCardReveal();
  if (_cardData.Cap) _audioPlayer->StopWildcardCapUnlock();
}

}  // namespace ui
