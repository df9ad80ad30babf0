/*
 * Builds and fills the rows of the reward track: a level with its free prize on the left and its
 * premium prize on the right, and the row for the bonus prize. The Create methods make the widgets
 * once, and the Setup methods then write what depends on the data and the season's look, so a view
 * can be set up again for other data. For that reason Setup also stops animations left from the
 * previous data. A click on a prize goes up to the level's view, which passes it on with the track
 * it belongs to.
 */
#include "ui/screens/season/reward_track_cells.h"

#include "engine/core/format.h"
#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

using core::Color;
using core::Vector3;
using theme::Pin;
using theme::Rgb;
using theme::Tone;

namespace {

constexpr float kAside = 297;  // from the line between the tracks to the middle of a prize
// Half of kLevel is also the corner radius of the level's badge, which makes it a circle.
constexpr float kWayWidth = 20, kLevel = 116;
constexpr float kRound = 32, kFrame = 5;
constexpr float kAmount = 208, kCurrency = 46;  // the amount's distance from the upper edge; the icon's size

// Callers pass kRound + kFrame, as the frame is kFrame wider than the face on each side; this
// keeps the outer and inner corners parallel.
Surface GoldFrame(float radius) { return Surface({Rgb(0xFFE27A), Rgb(0xE08A00)}, radius); }

Fill PassFill(const SeasonAssets& look) {
  const core::Gradient& tabs = look.MainCustomization.TabActiveGradient;
  return {tabs.Evaluate(0.45f), tabs.Evaluate(1)};
}

// The background of a whole row.
Image& CreateGround(theme::Parent row) {
  Image& ground = theme::CreatePanel(row, {}, Surface());
  ground.GetRect().Fill();
  ground.takesTouches = false;
  return ground;
}

// The ends are fractions of the row's height, counted from the bottom, so 0.5 to 1 is the upper
// half. The line gets its colour later, in ShowWay.
Image& CreateWay(theme::Parent row, float from, float to) {
  Image& way = theme::CreatePanel(row, {}, Surface());
  way.GetRect().SetAnchors({0.5f, from}, {0.5f, to});
  way.GetRect().SetOffsets({-kWayWidth / 2, 0}, {kWayWidth / 2, 0});
  way.takesTouches = false;
  return way;
}
void ShowWay(Image& way, bool isBehind, const SeasonAssets& look) {
  way.surface = isBehind ? Surface({Rgb(0xFFF08A), Rgb(0xF0A800), 90})
                         : Surface(look.MainCustomization.CellDivisionBarColor);
}

// For parts that Setup or an animation switches on when needed. They ignore touches, so they don't
// keep them from the card.
Image& Hidden(Image& image) {
  image.takesTouches = false;
  image.GetObject().SetActive(false);
  return image;
}

}  // namespace

// A prize

RewardTrackPrizeSubCellView& RewardTrackPrizeSubCellView::Create(theme::Parent parent, bool isPremium) {
  Image& card = theme::CreatePanel(parent, Size, isPremium ? GoldFrame(kRound + kFrame) : Surface());
  auto& view = card.GetObject().Add<RewardTrackPrizeSubCellView>();
  view._isPremium = isPremium;
  // The highlight is 24 larger than the face, so it sticks out by 12 on each side, and its corner
  // radius grows by the same 12.
  view._claimable = &Hidden(theme::Place(
      theme::CreatePanel(card, {},
                         Surface({}, kRound + 12).Border(10, Rgb(0xB6FF4A)).Glow(24, Rgb(0xB6FF4A, 0.7f))),
      {}, Size + core::Vector2{24, 24}));
  Image& face = theme::CreatePanel(card, {}, Surface(theme::Panel.fill, kRound));
  face.takesTouches = false;
  if (isPremium) {
    face.GetRect().Fill();
    // The card grows by the frame's width on each side, and the face is inset by as much. Thus the
    // face keeps the plain Size and matches the one on the free track.
    card.GetRect().SetSize(Size + core::Vector2{2 * kFrame, 2 * kFrame});
    face.GetRect().Fill(kFrame, kFrame, kFrame, kFrame);
  } else {
    // A free prize has no frame, so the card itself is invisible and the face covers it.
    card.color = Color::Clear;
    face.GetRect().Fill();
  }
  view._card = &face;

  // The ripple grows far beyond the card, so this mask keeps it within the face, 6 away from its
  // edges.
  RectTransform& waves = RectTransform::Create("Waves", &face.GetTransform());
  waves.Fill(6, 6, 6, 6);
  waves.GetObject().Add<RectMask>();
  view._ripple = &Hidden(
      theme::Place(theme::CreatePanel(waves, {}, Surface({}, 250).Border(26, Color::White.WithAlpha(0.7f))),
                   {}, {500, 500}));

  view._backgroundGlow = &Pin(theme::CreateIcon(face, "glow"), {0.5f, 1}, {0, -104}, {290, 270});
  view._backgroundGlow->color = Rgb(0xFFF3B0, 0.8f);
  Image& picture = Pin(theme::CreateIcon(face, ""), {0.5f, 1}, {0, -98}, {212, 168});
  view._prizeImage = &picture;
  view._picture.emplace(picture, assets::CircularLoaderView::Create(picture.GetTransform(), 80));

  // Here below is the distance from the face's upper edge to the middle of the line. For the
  // title, 208 with a height of 50 gives offsets from -233 to -183.
  const auto line = [&](theme::Lettering lettering, float below, float height) -> Text* {
    Text& text = theme::CreateText(face, "", lettering);
    text.GetRect().SetAnchors({0, 1}, {1, 1});
    text.GetRect().SetOffsets({16, -below - height / 2}, {-16, -below + height / 2});
    return &text;
  };
  view._title =
      line(isPremium ? theme::Caption(Tone::Violet, 40) : theme::Strong(theme::Ink, 40), kAmount, 50);
  view._subtitle = line(theme::Plain(isPremium ? Color::White.WithAlpha(0.8f) : theme::SoftInk, 30), 248, 38);

  view._currencyIcon = &Hidden(theme::CreateIcon(face, "", kCurrency));
  view._lockIcon = &Hidden(Pin(theme::CreatePanel(face, {}, Surface(theme::Night.WithAlpha(0.8f), 32)),
                               {1, 1}, {-44, -44}, {64, 64}));
  theme::CreateIcon(*view._lockIcon, "lock", 52);
  // Shares the corner with the lock. The two can't appear together, as Setup shows the lock for
  // the state Locked and the check for Claimed.
  view._claimCheck = &Hidden(Pin(theme::CreatePanel(face, {}, Surface(Tone::Green.dark, 36).Border(5)),
                                 {1, 1}, {-44, -44}, {72, 72}));
  theme::CreateIcon(*view._claimCheck, "check", 44);
  view._rerolls = &Hidden(Pin(theme::CreateLabel(face, "refresh", "", Surface(Tone::Blue.dark, 100)), {0, 1},
                              {64, -44}, {104, 56}));
  return view;
}

// Free prizes keep their neutral colours in every season.
void RewardTrackPrizeSubCellView::Customize(const SeasonAssets& look) {
  if (!_isPremium) return;
  _card->surface.fill = PassFill(look);
  _title->look.outlineColor = _title->look.shadowColor = look.Line();
}

void RewardTrackPrizeSubCellView::Setup(const TrackPrizeData& prize, bool hasPremium) {
  using enum TrackPrizeState;
  // A level may have no prize on one of the tracks. The state alone isn't enough then: without
  // HasReward there is no check, no highlight and no reaction to touches.
  const bool isClaimed = prize.State == Claimed && prize.HasReward;
  const bool isClaimable = prize.State == Unlocked && prize.HasReward;
  const auto show = [](const auto& widget, bool isShown) { widget->GetObject().SetActive(isShown); };
  // Text without words is hidden, so that a reused view doesn't go on showing the words of its
  // previous prize.
  const auto say = [&](Text& text, const std::optional<LocalizedString>& words) {
    text.GetObject().SetActive(words.has_value());
    if (words) Localizer::ApplyLocalization(&text, *words);
  };
  SetInteractable(prize.HasReward);
  _picture->SetSprite(prize.Sprite);
  _prizeImage->color = Color::White.WithAlpha(isClaimed ? 0.6f : 1);
  _prizeImage->GetTransform().SetLocalScale(Vector3::One * (prize.HasBigSprite ? 0.9f : 1));
  say(*_title, prize.Title);
  say(*_subtitle, prize.Subtitle);
  show(_backgroundGlow, _isPremium && prize.HasReward && !isClaimed);
  show(_claimCheck, isClaimed);
  // Tells the player that the pass is missing. With the pass, a premium prize on a locked level
  // shows no lock.
  show(_lockIcon, prize.HasReward && _isPremium && !hasPremium && prize.State == Locked);
  // Has to come after the title is set, as it measures the title's width.
  ShowCurrency(prize.CurrencyIcon);
  show(_rerolls, prize.MaxNumberOfRerolls > 0);
  theme::CaptionOf(*_rerolls).SetText(core::FormatNumber(prize.MaxNumberOfRerolls, "N0"));

  // The pulse loops forever, so it must be stopped before the view shows another prize. It may
  // have stopped at any alpha, which is why the colour is reset before a new pulse starts from it.
  core::Tween::KillAll(*_claimable);
  show(_claimable, isClaimable);
  _claimable->color = Color::White;
  if (isClaimable)
    core::TweenTo(*_claimable, _claimable->color.a, 0.45f, 0.8f)
        .Eased(core::Ease::InOutSine)
        .Looped(-1, core::Tween::Loop::BackAndForth);
  // A ripple stopped halfway would otherwise stay visible, so it is hidden here, too.
  core::Tween::KillAll(*_ripple);
  show(_ripple, false);
}

// Centres the amount and the icon together.
void RewardTrackPrizeSubCellView::ShowCurrency(const std::shared_ptr<Sprite>& icon) {
  constexpr float gap = 8;
  _currencyIcon->GetObject().SetActive(icon != nullptr);
  _currencyIcon->sprite = icon;
  _title->GetRect().SetOffset({icon ? (kCurrency + gap) / 2 : 0, -kAmount});
  // With a title 100 wide, the title moves right by 27 and covers -23 to 77, while the icon is
  // centred at -54 and covers -77 to -31. Together they reach from -77 to 77, with the gap of 8
  // between them.
  Pin(*_currencyIcon, {0.5f, 1}, {-(_title->Measure().x + gap) / 2, -kAmount}, {kCurrency, kCurrency});
}

// The origin is the horizontal distance from the middle of the card. The ring grows from a tenth
// to twice its size of 500 while it fades out. The tween runs on the ripple itself, so that Setup
// can stop it with KillAll.
void RewardTrackPrizeSubCellView::PlayAnimations(float origin) {
  Image& ripple = *_ripple;
  ripple.GetObject().SetActive(true);
  ripple.GetRect().SetOffset({origin, 0});
  core::Tween::Run(ripple, 0.9f, [&ripple](float progress) {
    ripple.GetTransform().SetLocalScale(Vector3::One * core::Lerp(0.1f, 2, progress));
    ripple.color.a = 1 - progress;
  }).OnEnd([&ripple] { ripple.GetObject().SetActive(false); });
}

// A level

RewardTrackPrizeCellView& RewardTrackPrizeCellView::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("RewardTrackPrizeCellView", &parent.transform);
  rect.Fill();
  auto& view = rect.GetObject().Add<RewardTrackPrizeCellView>();
  view._background = &CreateGround(rect);
  // The line consists of two halves, so that its colour can change at the level's badge.
  view._wayAbove = &CreateWay(rect, 0.5f, 1);
  view._wayBelow = &CreateWay(rect, 0, 0.5f);
  for (const bool isPremium : {false, true}) {
    auto& prize = RewardTrackPrizeSubCellView::Create(rect, isPremium);
    prize.GetObject().name = isPremium ? "Premium" : "Free";
    theme::RectOf(prize).SetOffset({isPremium ? kAside : -kAside, 0});
    prize.Own(prize.Clicked.Add([&view, isPremium] { view.PrizeClicked(view, isPremium); }));
    // The flag serves as the index: 0 is the free prize, 1 the premium one.
    view._prizes[isPremium] = &prize;
  }
  view._level = &theme::Place(theme::CreatePanel(rect, {}, Surface()), {}, {kLevel, kLevel});
  view._level->takesTouches = false;
  view._levelText = &theme::CreateText(*view._level, "", theme::Strong(Color::White, 56));
  view._levelText->GetRect().Fill(14, 0, 14, 0);
  view._bonusIcon = &theme::CreateIcon(*view._level, "gift", 76);
  return view;
}

void RewardTrackPrizeCellView::ShowWay(bool isUnlocked, bool isNext, const SeasonAssets& look) {
  const SeasonAssets::MainCustomizationData& main = look.MainCustomization;
  // For the next level, the upper half is already gold while the lower one isn't, so the gold line
  // ends at its badge. The ui:: prefix is needed because this method hides the free function of
  // the same name.
  ui::ShowWay(*_wayAbove, isUnlocked || isNext, look);
  ui::ShowWay(*_wayBelow, isUnlocked, look);
  _background->surface = isUnlocked ? Surface() : Surface(main.LockedBackgroundColor);
  // Both cases set the colour, as the view may have shown a level of the other kind before.
  _background->color = isUnlocked ? Color::Clear : Color::White;
  _level->surface = isUnlocked
                        ? Surface({Rgb(0xFFF08A), Rgb(0xF0A800)}, kLevel / 2).Border(8)
                        : Surface(Lerp(main.TabActiveGradient.Evaluate(1), look.Line(), 0.3f), kLevel / 2)
                              .Border(8, main.TabActiveGradient.Evaluate(0.3f));
  _levelText->look.fill =
      isUnlocked ? Rgb(0x5B3200) : Lerp(main.TabActiveGradient.Evaluate(0), Color::White, 0.4f);
}

void RewardTrackPrizeCellView::Setup(const Data& data, const SeasonAssets& look) {
  _index = data.Row.Index;
  ShowWay(data.IsUnlocked, data.IsNext, look);
  // A row whose number is below 1 shows the gift icon in place of a number.
  _levelText->GetObject().SetActive(data.Row.Number > 0);
  _levelText->SetText(std::to_string(data.Row.Number));
  _bonusIcon->GetObject().SetActive(data.Row.Number < 1);
  for (const bool isPremium : {false, true}) {
    _prizes[isPremium]->Customize(look);
    _prizes[isPremium]->Setup(isPremium ? data.Premium : data.Free, data.HasPremium);
  }

  const auto shines = [](const TrackPrizeData& prize) {
    return prize.HasReward && prize.State == TrackPrizeState::Unlocked;
  };
  const bool isFree = shines(data.Free), isPremium = shines(data.Premium);
  // Drops a ripple that is still waiting for its second to pass. It would otherwise play for the
  // previous level's prizes.
  core::Tween::KillAll(*this);
  core::Sequence::Create(*this).Wait(1).Call([=, this] {
    // If both prizes can be claimed, both ripples start in the middle between them.
    const float middle = isFree && isPremium ? RewardTrackPrizeSubCellView::Size.x / 2 : 0;
    // The free card is on the left, so its ripple is shifted to the right, and that of the premium
    // card to the left. Each then starts at the inner edge of its card.
    if (isFree) _prizes[0]->PlayAnimations(middle);
    if (isPremium) _prizes[1]->PlayAnimations(-middle);
  });
}

// Swells the badge to 1.4 times its size, then lets it bounce back. This takes 0.7 s in all and
// ends at the normal scale.
void RewardTrackPrizeCellView::PlayUnlockAnimation() {
  core::Transform& level = _level->GetTransform();
  core::Sequence::Create(level)
      .Append(TweenLocalScale(level, Vector3::One * 1.4f, 0.2f))
      .Append(TweenLocalScale(level, Vector3::One, 0.5f).Eased(core::Ease::OutBounce));
}

// The bonus

static constexpr float kGlow = 0.9f;  // the alpha of the glow behind it

RewardTrackExtraPrizeCellView& RewardTrackExtraPrizeCellView::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("RewardTrackExtraPrizeCellView", &parent.transform);
  rect.Fill();
  auto& view = rect.GetObject().Add<RewardTrackExtraPrizeCellView>();
  view._background = &CreateGround(rect);
  // There is no lower half here, so the line ends at this row.
  view._wayAbove = &CreateWay(rect, 0.5f, 1);
  Image& frame = theme::CreatePanel(rect, {1055, 382}, GoldFrame(kRound + kFrame));
  Image& card = theme::CreatePanel(frame, {}, Surface({}, kRound));
  card.GetRect().Fill(kFrame, kFrame, kFrame, kFrame);
  view._card = &card;

  view._glow = &Pin(theme::CreateIcon(card, "glow"), {0, 0.5f}, {210, 20}, {400, 400});
  view._glow->color = Rgb(0xFFF3B0, kGlow);
  // Starts inactive, so that a first Setup with nothing to claim doesn't play the fade-out.
  view._glow->GetObject().SetActive(false);
  Image& picture = Pin(theme::CreateIcon(card, ""), {0, 0.5f}, {210, 26}, {260, 240});
  view._prizeImage = &picture;
  view._picture.emplace(picture, assets::CircularLoaderView::Create(picture.GetTransform(), 100));
  view._claimable = &theme::CreateBadge(picture, "");
  view._prizeName =
      &Pin(theme::CreateText(card, "", theme::Caption(Tone::Violet, 42)), {0, 0}, {210, 44}, {390, 56});

  // Unlike in the prize's view, the distance is to the text's upper edge: 32 with a height of 116
  // gives offsets from -148 to -32. The 440 on the left leaves room for the picture.
  const auto text = [&](theme::Lettering lettering, float above, float height) -> Text* {
    Text& made = theme::CreateText(card, "", lettering.At(Align::Left));
    made.GetRect().SetAnchors({0, 1}, {1, 1});
    made.GetRect().SetOffsets({440, -above - height}, {-40, -above});
    return &made;
  };
  view._descriptionLabel = text(theme::Caption(Tone::Violet, 48).Wrapped(), 32, 116);
  view._progressBar = &Pin(theme::CreateProgressBar(card, Tone::Gold), {0.5f, 0.5f}, {206, 0}, {560, 56});
  view._progressText = &theme::CreateText(*view._progressBar, "", theme::Caption(Tone::Violet, 38));
  view._claimButton = &CreateTextButton(card, "ClaimExtra", "season_button_claim", theme::ButtonStyle::Green);
  Pin(*view._claimButton, {0.5f, 0}, {206, 84}, {420, 104});
  view._claimButton->Clicked.Add<&RewardTrackExtraPrizeCellView::ClaimClicked>(&view);
  return view;
}

void RewardTrackExtraPrizeCellView::Setup(const TrackExtraItemData& extra, const TrackPrizeData& prize,
                                          const SeasonAssets& look) {
  // Several bonuses can wait to be claimed while progress towards another goes on, so the two
  // flags are independent. A target of 0 means there is no progress to show.
  const bool isClaimable = extra.ClaimableCount > 0, isOnTheWay = extra.TargetScore > 0;
  ui::ShowWay(*_wayAbove, isOnTheWay, look);
  _background->surface = Surface(look.MainCustomization.LockedBackgroundColor);
  _card->surface.fill = PassFill(look);
  for (Text* words : {_prizeName.Get(), _descriptionLabel.Get()})
    words->look.outlineColor = words->look.shadowColor = look.Line();
  _picture->SetSprite(prize.Sprite);
  ShowGlow(isClaimable);
  _claimable->GetObject().SetActive(isClaimable);
  theme::CaptionOf(*_claimable).SetText(core::FormatNumber(extra.ClaimableCount, "N0"));
  // Without a title, a default text is applied, so that the previous one doesn't remain.
  Localizer::ApplyLocalization(_prizeName.Get(), prize.Title.value_or(LocalizedString()));
  Localizer::ApplyLocalization(_descriptionLabel.Get(), "pro_pass_bonus_reward_description",
                               {extra.ScoreToReach});
  _progressBar->GetObject().SetActive(isOnTheWay);
  // The check for a target avoids a division by zero, and the bar stops at full: 250 of 200 would
  // give 1.25 and is cut to 1, while the text still shows both numbers.
  _progressBar->value = isOnTheWay ? std::min(float(extra.Score) / float(extra.TargetScore), 1.f) : 0;
  _progressText->SetText(core::FormatPositional("{0} / {1}", {extra.Score, extra.TargetScore}));
  theme::Dress(*_claimButton, isClaimable ? theme::ButtonStyle::Green : theme::ButtonStyle::Grey);
}

// Fades out once the last bonus has been claimed.
void RewardTrackExtraPrizeCellView::ShowGlow(bool isShown) {
  // Without this check, each Setup with nothing to claim would switch the glow on again just to
  // fade it out.
  if (!isShown && !_glow->GetObject().IsActiveSelf()) return;
  // Stops a fade that is still running, so it can't go on dimming a glow that is to be shown
  // again. If the glow is to vanish, a new fade of one second starts from the alpha reached so
  // far.
  core::Tween::KillAll(*_glow);
  _glow->GetObject().SetActive(true);
  if (isShown)
    _glow->color.a = kGlow;
  else
    core::TweenTo(*_glow, _glow->color.a, 0, 1).OnEnd([&glow = *_glow] {
      glow.GetObject().SetActive(false);
    });
}

// The picture, not the card, as the card spans both tracks.
RectTransform& RewardTrackExtraPrizeCellView::TooltipAnchor() const { return _prizeImage->GetRect(); }

}  // namespace ui
