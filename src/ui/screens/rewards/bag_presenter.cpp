#include "ui/screens/rewards/bag_presenter.h"

#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/item_assets_factory.h"
#include "engine/animation/timeline.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/render/camera.h"
#include "engine/ui/drawing.h"
#include "engine/ui/enclosures.h"
#include "ui/art/icons.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/rewards/bag_model.h"
#include "ui/screens/rewards/card_animation_tweener.h"
#include "ui/screens/rewards/fitted_body.h"
#include "ui/screens/rewards/prize_card.h"
#include "ui/screens/rewards/prize_panels.h"
#include "ui/screens/rewards/stage_view.h"
#include "ui/screens/rewards/unlock_ceremony.h"

namespace ui {

using assets::BagFilm;
using core::Vector2;
using core::Vector3;

namespace {

constexpr Vector2 kCardPlace = CardAnimationTweener::CardPlace, kBagPlace{0, -620};

// A beam of light that rises from the open bag to its prizes, getting wider and fainter.
std::shared_ptr<Sprite> Beam() {
  static const auto beam = std::make_shared<Sprite>(Vector2{100, 100}, [](Drawing& d) {
    d.Paint(Path().MoveTo({-18, 50}).LineTo({-50, -50}).LineTo({50, -50}).LineTo({18, 50}).Close(),
            {core::Color::White.WithAlpha(0.1f), core::Color::White.WithAlpha(0.55f)});
  });
  return beam;
}

}  // namespace

BagPresenter& BagPresenter::Create(theme::Parent parent, const Services& services,
                                   std::string_view assetBagType) {
  RectTransform& rect = RectTransform::Create("BagPresenter", &parent.transform);
  rect.Fill();
  auto& presenter = rect.GetObject().Add<BagPresenter>();
  presenter._services = services;
  presenter._audioPlayer = services->MetagameAudio;
  presenter._bagType = core::ParseIgnoringCase<BagTypeSwitch>(assetBagType).value_or(BagTypeSwitch::Common);
  presenter.Build(assetBagType);
  return presenter;
}

void BagPresenter::Build(std::string_view assetBagType) {
  const auto assets = assetBagType.empty() ? nullptr : _services->BagAssets->GetBagAssetsByType(assetBagType);
  _film = assets ? _services->BagAssets->GetBagFilm(assets) : nullptr;
  if (!_film) _film = std::make_shared<assets::BagFilm>();
  const bool hasColours = !_film->Background.Colors().empty();
  theme::CreateBackground(*this, hasColours ? Surface(Fill::Of(_film->Background)) : theme::Screen);
  RectTransform& body = FittedBody::Create(*this);
  _glow = &theme::Place(theme::CreateIcon(body, "glow"), kCardPlace, {1520, 1520});
  _glow->color = _film->Light.WithAlpha(0.55f);
  BuildBag(body, assets);
  BuildLabels(body);
  _cards = &RectTransform::Create("Cards", &body);
  _cards->Fill();
  _ceremonies = &RectTransform::Create("Ceremonies", &GetTransform());
  _ceremonies->Fill();

  _backgroundMask = &theme::CreatePanel(*this, {}, Surface(theme::Shade.WithAlpha(0.5f)));
  _backgroundMask->GetRect().Fill();
  _backgroundMask->GetObject().SetActive(false);
  RectTransform& panels = FittedBody::Create(*this);
  _prizeSummary = &PrizeSummary::Create(panels);
  _prizeSummary->CustomButtonClicked.Add<&BagPresenter::NextReward>(this);
  _prizeReroll = &PrizeReroll::Create(panels);
  _prizeReroll->CardClicked.Add<&BagPresenter::OnCardClicked>(this);
  _prizeReroll->CardBurnt.Add<&BagPresenter::OnCardBurnt>(this);
  _prizeReroll->SkipRerollClicked.Add<&BagPresenter::OnSkipReroll>(this);

  // Covers the whole screen. Inactive while the player is to touch something below it.
  _bagNextButton = &CreateTouchButton(*this);
  _bagNextButton->Clicked.Add<&BagPresenter::NextReward>(this);
}

void BagPresenter::BuildBag(theme::Parent body,
                            const std::shared_ptr<const assets::MetagameBagAssets>& assets) {
  _bagRays = &theme::Place(CreateTurningRays(body, 2000, core::Color::Clear), kBagPlace, {2000, 2000});
  const auto glow = [](theme::Parent parent, core::Color color) {
    Image& image = theme::CreateIcon(parent, "glow");
    image.preserveAspect = false;
    image.color = color;
    return &image;
  };
  _beam = &theme::CreateIcon(body, "");
  _beam->sprite = Beam();
  _beam->preserveAspect = false;
  _beam->GetObject().SetActive(false);
  _bag = &RectTransform::Create("Bag", &body.transform);
  _bag->Fill();
  _bagShadow = glow(*_bag, theme::Shade);
  _stage = &StageView::Create(*_bag);
  _bagLight = glow(*_bag, core::Color::White);
  _bagLight->GetObject().Add<Group>();
  theme::Place(*glow(*_bagLight, core::Color::White), {}, {440, 90});  // white in the middle
  theme::Place(*glow(*_bagLight, core::Color::White.WithAlpha(0.6f)), {0, 90}, {520, 520});
  _labelBagName = &theme::CreateText(body, "", theme::Title(104));
  theme::Place(*_labelBagName, {0, CardAnimationTweener::NameHeight}, {1040, 130});
  if (assets) Localizer::ApplyLocalization(_labelBagName.Get(), assets->NameKey);
  const std::string picture = assets ? assets->BagSpriteAddress : "";
  const auto own = assets ? _services->BagAssets->GetBagMaterialOverride(assets) : nullptr;
  const theme::Tone tone = own ? theme::Tone{own->Light, own->Dark, own->Foot, own->Line}
                               : art::ToneNamed(picture).value_or(theme::Tone::Blue);
  _bagModel = &BagModel::Create(*_stage, *_services->BagAssets, assets);
  _bagRays->color = tone.light.WithAlpha(0.45f);

  _director = &_stage->GetObject().Add<animation::Timeline>(CreateTimeline());
  _director->atEnd = animation::Timeline::AtEnd::Loop;
  _stage->GetObject().SetActive(false);
  SetBagVisible(false);
}

void BagPresenter::SetBagVisible(bool visible) {
  for (core::SceneObject* part :
       {&_bagModel->GetObject(), &_bagShadow->GetObject(), &_bagLight->GetObject(), &_bagRays->GetObject()})
    part->SetActive(visible && !_withoutBag);
}

void BagPresenter::BuildLabels(theme::Parent body) {
  const auto still = [](Image& image) -> Image& {
    image.takesTouches = false;
    image.GetObject().SetActive(false);
    return image;
  };
  _panelCardCount =
      &still(theme::Pin(theme::CreatePanel(body, {}, Surface(theme::Navy, 44).Border(7).Shadow(16, 10)),
                        {0, 1}, {1005, -1362}, {160, 160}));
  _panelCardCount->GetObject().name = "CardsLeft";
  theme::Place(theme::CreateIcon(*_panelCardCount, "card"), {0, 26}, {84, 84});
  _labelCardCount = &theme::CreateText(*_panelCardCount, "", theme::Number(60));
  theme::Place(*_labelCardCount, {0, -42}, {150, 66});

  _panelLeaguePerk =
      &still(theme::Pin(theme::CreatePanel(body, {}, theme::DarkPanel), {0, 1}, {562.5f, -268}, {1005, 84}));
  _panelLeaguePerk->GetObject().Add<Group>();
  _labelLeaguePerk = &theme::CreateText(*_panelLeaguePerk, "", theme::Strong(theme::PaleGold, 46));
  _labelLeaguePerk->GetRect().Fill(30, 0, 30, 0);

  _tapIndicator = &theme::CreateText(body, "", theme::Strong(core::Color::White, 50));
  theme::Pin(*_tapIndicator, {0, 1}, {562.5f, -2282}, {1000, 64});
  Localizer::ApplyLocalization(_tapIndicator.Get(), "bag_tap_to_open");
  _tapIndicator->GetObject().SetActive(false);
}

std::shared_ptr<const animation::TimelineAsset> BagPresenter::CreateTimeline() {
  float duration = 0;
  for (const auto section : BagFilm::Sections) duration = std::max(duration, (*_film.*section).End);
  duration += 0.05f;  // keeps the markers at the last section's end within the timeline

  const auto pose = [film = _film, duration, bag = _bagModel, shadow = _bagShadow, light = _bagLight,
                     stage = _stage](float progress) {
    const float second = progress * duration;
    size_t current = 0;  // the section that began last
    for (size_t i = 0; i < std::size(BagFilm::Sections); ++i) {
      const float start = (*film.*BagFilm::Sections[i]).Start;
      if (start <= second && start >= (*film.*BagFilm::Sections[current]).Start) current = i;
    }
    bag->Pose(BagModel::PoseIn(*film, BagSection(current), second));
    const float height = bag->HeightAboveGround();
    theme::Place(*shadow, stage->PlaceOf({0, 0, 0}), Vector2{960, 230} * (1 - 0.3f * std::min(height, 2.f)));
    const auto pulse = float(std::sin(core::Time::Now() * 2 * core::kPi / 1.2));
    theme::Place(*light, stage->PlaceOf(bag->Opening()), {600, 144});
    light->GetObject().Get<Group>()->alpha = (0.9f + 0.1f * pulse) * bag->Openness();
  };
  auto asset = std::make_shared<animation::TimelineAsset>();
  animation::TimelineTrack track{.name = "Bag",
                                 .clips = {animation::TimelineClip::Progress(0, duration, pose)}};
  for (const auto section : BagFilm::Sections) {
    const auto& [start, end, prizeShown, moves] = *_film.*section;
    if (prizeShown > 0)
      track.markers.push_back(
          {prizeShown, "OnPrizeShown",
           [self = core::Ref<BagPresenter>(this)](animation::Timeline&) { self->_reveal.OnPrizeShown(); }});
    track.markers.push_back(
        {end, "CheckStateChange",
         [self = core::Ref<BagPresenter>(this)](animation::Timeline&) { self->_reveal.CheckStateChange(); }});
  }
  asset->tracks = {std::move(track)};
  return asset;
}

void BagPresenter::Begin() {
  _audioPlayer->DimMusic();
  _audioPlayer->PlayBagFalling(_bagType);
  _stage->GetObject().SetActive(true);
  _director->Play();
  _director->Evaluate();  // otherwise the bag would be seen on the ground before it falls
}

// The bag may close before its summary, which would have restored the music.
void BagPresenter::OnDestroy() {
  _audioPlayer->StopBagFalling();
  _audioPlayer->StopBagOpening();
  _audioPlayer->UnDimMusic();
}

void BagPresenter::ShowBag() {
  SetBagVisible(true);
  Begin();
}

void BagPresenter::PrepareShowWithoutBag() {
  _withoutBag = true;
  _labelBagName->GetObject().SetActive(false);
  constexpr float lower = -260;  // moves the cards down, to the middle of the screen
  _cards->SetOffset({0, lower});
  _glow->GetRect().SetOffset(kCardPlace + Vector2{0, lower});
  BuildWaiting();
  Begin();
}

// A gift that rocks while the player waits for prizes. It appears after a short delay, so that prizes known
// at once show without it.
void BagPresenter::BuildWaiting() {
  constexpr float patience = 0.3f, appearing = 0.35f, rocking = 1.6f;
  _waiting = &RectTransform::Create("Waiting", _cards.Get());
  theme::Place(CreateTurningRays(*_waiting, 1500, _bagRays->color), kCardPlace, {1500, 1500});
  const core::Ref<Image> gift = &theme::Place(theme::CreateIcon(*_waiting, "gift"), kCardPlace, {400, 400});
  Text& label = theme::CreateText(*_waiting, "", theme::Strong(core::Color::White, 56));
  theme::Place(label, kCardPlace - Vector2{0, 330}, {1000, 80});
  Localizer::ApplyLocalization(&label, "loading_label");

  _waiting->SetLocalScale({});
  core::Tween::Run(*_waiting, appearing, [this](float size) { _waiting->SetLocalScale(Vector3::One * size); })
      .Eased(core::Ease::OutBack)
      .Delayed(patience);
  core::Tween::Run(*gift, rocking,
                   [gift](float progress) {
                     const float swing = std::sin(4 * core::kPi * progress) * std::sin(core::kPi * progress);
                     gift->GetRect().SetLocalRotation(core::Quaternion::Euler(0, 0, 9 * swing));
                   })
      .Eased(core::Ease::Linear)
      .Looped(-1);
}

void BagPresenter::SetupRerollsLeft(int32_t rerollsLeft) {
  _totalRerolls = rerollsLeft;
  _reveal.SetupRerollsLeft(rerollsLeft);
}

void BagPresenter::SetupLeaguePerk(const LocalizedString& perk) {
  Localizer::ApplyLocalization(_labelLeaguePerk.Get(), perk);
  _panelLeaguePerk->GetObject().SetActive(true);
}

void BagPresenter::ShowPrize(BagPrizes prizes) {
  if (_waiting) _waiting->GetObject().Destroy();
  _keepSummaryCardSize = prizes.KeepSummaryCardSize;
  _customButtonText = prizes.SummarizeScreen == SummarizeScreenType::CustomButton
                          ? std::optional(prizes.CustomButtonText)
                          : std::nullopt;
  _secondsSinceTap = 0;
  _reveal.ShowPrize(std::move(prizes));
}

void BagPresenter::NextReward() {
  _secondsSinceTap = 0;
  _reveal.NextReward();
}

// Shows a hint if the player hasn't tapped for a while. Hides the league's bonus during a ceremony, because
// the texts of both would overlap while the ceremony fades.
void BagPresenter::Update() {
  constexpr float patience = 1.6f, fade = 0.25f;
  float& perk = _panelLeaguePerk->GetObject().Get<Group>()->alpha;
  perk = core::MoveTowards(perk, HasCeremony() ? 0 : 1, core::Time::Delta() / fade);
  _secondsSinceTap += core::Time::Delta();
  const bool hasMore =
      _card || _panelCardCount->GetObject().IsActiveSelf();  // the last card is followed by the summary
  const bool isWaiting = _secondsSinceTap > patience && hasMore && !IsAnimating();
  if (_tapIndicator->GetObject().IsActiveSelf() != isWaiting) _tapIndicator->GetObject().SetActive(isWaiting);
  _tapIndicator->color.a = 0.65f + 0.35f * std::cos(5 * (_secondsSinceTap - patience));
}

void BagPresenter::Play(BagSection section) {
  if (_withoutBag && section == BagSection::Open) section = BagSection::MoreCards;  // there is no lid to lift
  _director->SetTime((*_film.*BagFilm::Sections[size_t(section)]).Start);
  if (section != BagSection::Open && section != BagSection::MoreCards) return;
  _audioPlayer->StopBagFalling();
  _audioPlayer->PlayBagOpening(_bagType, OpeningTypeSwitch::Short);
}

void BagPresenter::SetRemainingCards(size_t amount) {
  _panelCardCount->GetObject().SetActive(amount > 0);
  _labelCardCount->SetText(std::to_string(amount));
}

void BagPresenter::SpawnCard(const BagItemPrizeData& prize, bool force) {
  DismissCard();
  _labelBagName->GetObject().SetActive(false);
  _bagRays->color.a = 0;  // each card has rays of its own
  Localizer::ApplyLocalization(_tapIndicator.Get(), "tap_to_continue");
  if (prize.IsUnlockReveal()) {
    _audioPlayer->StopBagOpening();
    if (prize.IsCharacter() && _services->ItemAssets->IsCharacterBundleLoaded(prize.ItemID))
      _ceremony = &NewCharacterTimelinePlayer::Create(*_ceremonies, _services, prize.ItemID);
    else
      _ceremony = &NewCardTimelinePlayer::Create(*_ceremonies, _services, prize, _hasCelebrated);
    _hasCelebrated = true;
    return;
  }
  _card = &CardAnimationTweener::Create(*_cards, _audioPlayer);
  const Vector2 below{0, -900};
  if (_withoutBag)
    _card->Play(below, prize);
  else
    _card->Play(_stage->PlaceOf(_bagModel->Opening()), prize, _stage->PlaceOf({}).y);
  if (force) ForceShowCard();
}

// Removes earlier cards that are still fading, because two cards at one place can't be read.
void BagPresenter::ForceShowCard() {
  _audioPlayer->StopBagOpening();
  if (!_card) return;
  for (const auto& shown : {_cards, _ceremonies})
    for (core::Transform& card : shown->Children())
      if (&card != &_card->GetTransform()) card.GetObject().Destroy();
  _card->ForceReveal();
}

bool BagPresenter::TryAdvanceCapReveal() { return _card && _card->TryAdvanceCapReveal(); }

void BagPresenter::DismissCard() {
  if (_card) _card->Dismiss();
  _card = nullptr;
  if (_ceremony) _ceremony->Dismiss();
  _ceremony = nullptr;
}

bool BagPresenter::IsAnimating() const {
  return (_card && _card->IsAnimating()) || (_ceremony && _ceremony->IsAnimating());
}

core::Routine BagPresenter::ShowOnceCardHasGone(bool hidesBag, std::function<void()> show) {
  _bagNextButton->GetObject().SetActive(false);
  while (!NoCardShowing()) co_await core::NextFrame();
  if (hidesBag) SetBagVisible(false);
  _panelLeaguePerk->GetObject().SetActive(false);
  _labelBagName->GetObject().SetActive(false);
  _glow->GetObject().SetActive(!hidesBag);
  _backgroundMask->GetObject().SetActive(hidesBag);
  _audioPlayer->UnDimMusic();
  show();
}

void BagPresenter::ShowPrizeReroll(std::span<const BagItemPrizeData> cards, int32_t left) {
  StartRoutine(ShowOnceCardHasGone(true, [this, left, all = std::vector(cards.begin(), cards.end())] {
    _prizeReroll->ShowPrizeReroll(all, left, _totalRerolls);
  }));
}

void BagPresenter::RerollCard(const std::string& itemId, int32_t left) {
  _audioPlayer->PlayCardRerollEvent();
  _prizeReroll->RerollCard(itemId, left);
  RerollItem(itemId);
}

void BagPresenter::RestoreRerollCard(int32_t left) {
  _audioPlayer->StopCardRerollEvent();
  _prizeReroll->RestoreCard(left);
}

void BagPresenter::HidePrizeReroll() {
  _audioPlayer->StopCardRerollEvent();
  _prizeReroll->HidePrizeReroll();
  _backgroundMask->GetObject().SetActive(false);
  _glow->GetObject().SetActive(true);
  SetBagVisible(true);
  _bagNextButton->GetObject().SetActive(true);
}

// Makes room for the prizes: the bag changes its size and stands below them.
void BagPresenter::MoveBag(float scale, float ground) {
  constexpr float seconds = 0.3f;
  const float usual = _stage->PlaceOf({}).y;
  core::Tween::Run(*_bag, seconds, [this, scale, by = ground - scale * usual](float way) {
    _bag->SetLocalScale(Vector3::One * core::Lerp(1, scale, way));
    _bag->SetOffset({0, by * way});
  });
}

void BagPresenter::LightPrizes(Vector2 middle) {
  const bool hasColours = !_film->Background.Colors().empty();
  theme::Place(*_bagRays, middle, {2600, 2600});
  _bagRays->GetObject().SetActive(true);
  _bagRays->color = theme::Rgb(hasColours ? 0xFFC98A : 0xE6F3FF).WithAlpha(0);
  core::TweenTo(*_bagRays, _bagRays->color.a, 0.5f, 0.4f);
  theme::Place(*_glow, middle, {1500, 1500});
}

void BagPresenter::ShowBeam(float from, float to, float width) {
  theme::Place(*_beam, {0, (from + to) / 2}, {width, to - from});
  _beam->GetObject().SetActive(true);
  _beam->color.a = 0;
  core::TweenTo(*_beam, _beam->color.a, 0.6f, 0.4f);
}

void BagPresenter::ShowPrizeSummary(std::span<const BagItemPrizeData> cards) {
  const SummaryLayout* const few = SummaryLayout::Of(cards.size());
  float scale = 1, opening = 0;  // the bag's scale, and the height of its opening, after MoveBag
  if (few && !_withoutBag) {
    constexpr float aboveButton = -902, small = 0.38f;
    const bool isNarrow = _customButtonText && few->bagScale < 0.5f;
    scale = isNarrow ? small : few->bagScale;
    const float ground = _customButtonText ? std::max(few->ground, aboveButton) : few->ground;
    opening = ground + scale * (_stage->PlaceOf(_bagModel->Opening()).y - _stage->PlaceOf({}).y);
    MoveBag(scale, ground);
  }
  StartRoutine(
      ShowOnceCardHasGone(!few, [this, few, scale, opening, all = std::vector(cards.begin(), cards.end())] {
        _prizeSummary->ShowPrizeSummary(all, _keepSummaryCardSize, !_withoutBag, _customButtonText);
        const Vector2 middle = _prizeSummary->CardsMiddle();
        if (few) LightPrizes(middle);
        if (few && !_withoutBag) ShowBeam(opening, middle.y, 900 * scale + 200);
        if (_customButtonText) return;
        constexpr float untilItIsSeen = 0.5f;
        core::Tween::Run(*_prizeSummary, untilItIsSeen, [](float) {}).OnEnd([this] {
          _bagNextButton->GetObject().SetActive(true);
        });
      }));
}

void BagPresenter::CloseSummary() {
  _prizeSummary->TapToContinueTransition([this] { Dismissed(); });
}

}  // namespace ui
