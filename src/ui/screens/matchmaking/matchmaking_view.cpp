#include "ui/screens/matchmaking/matchmaking_view.h"

#include "engine/core/format.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "foundation/client/safe_area.h"
#include "ui/cards/compare_views.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/metagame_util.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/matchmaking/giant_opponent.h"
#include "ui/screens/matchmaking/opponent_reel.h"
#include "ui/screens/season/quests_wheel.h"

namespace ui {

using core::Color;
using core::Vector2;
using core::Vector3;
using theme::Rgb;
using theme::Tone;

namespace {

// The height of the sheet at the screen's lower edge, the radius of its corners, which overlap the player's
// half, and the height of the row for energy drinks.
constexpr float kSheet = 1090, kCorner = 52, kDrinksRow = 68;
constexpr float kLowSheet = 556;  // the sheet's height while a giant needs the room above it

RectTransform& CreatePlace(theme::Parent parent, std::string name) {
  RectTransform& place = RectTransform::Create(std::move(name), &parent.transform);
  place.Fill();
  return place;
}

// Light that comes from behind a player.
void AddRays(theme::Parent parent, Vector2 anchor, Vector2 at) {
  Image& rays = theme::Pin(theme::CreateIcon(parent, "rays"), anchor, at, {2400, 2400});
  rays.color = Color::White.WithAlpha(0.3f);
  Image& glow = theme::Pin(theme::CreateIcon(parent, "glow"), anchor, at, {900, 900});
  glow.color = Color::White.WithAlpha(0.6f);
}

// The shadow that an opponent leaning over the line casts on the player's half.
void AddShade(theme::Parent ground) {
  constexpr float height = 300;
  Image& shade =
      theme::CreatePanel(ground, {}, Surface(Fill(theme::Shade.WithAlpha(0.5f), theme::Shade.WithAlpha(0))));
  shade.GetRect().SetAnchors({0, 1}, {1, 1});
  shade.GetRect().SetOffsets({0, -height}, {0, 0});
}

constexpr Vector2 kWaitPlace{1013, 352};

// Shows the player's bet and the prize.
void ShowStake(RectTransform& place, int32_t prize, int32_t bet, bool isGems) {
  Image& panel = theme::CreateStage(
      place, kWaitPlace,
      Surface(Fill(Rgb(0x2F7BFF), Rgb(0x0C2F86)), 46).Border(6, Rgb(0xFFD23A)).Shadow(14, 8));
  const float middle = bet > 0 ? 150.f : 0.f;  // of the prize
  theme::Place(theme::CreateIcon(panel, "rays"), {middle - 170, 0}, {1300, 1300}).color =
      Color::White.WithAlpha(0.22f);
  theme::Place(theme::CreateIcon(panel, "glow"), {middle - 170, 0}, {520, 520});
  theme::Place(theme::CreateIcon(panel, isGems ? "gem_pile" : "coin_pile"), {middle - 170, 0}, {300, 300});
  const auto text = [&](const char* key, const theme::Lettering& lettering, Vector2 at,
                        Vector2 size) -> Text& {
    return theme::Place(CreateLocalizedText(panel, key, lettering), at, size);
  };
  text("matchmaking_prize", theme::Strong(theme::PaleGold, 52).Capitals(), {middle + 170, 84}, {330, 70});
  text("", theme::GoldTitle(120), {middle + 170, -26}, {330, 150}).SetText(core::FormatNumber(prize, "N0"));
  if (bet <= 0) return;
  Image& stake = theme::CreatePanel(panel, {}, Surface(theme::Night.WithAlpha(0.55f)));
  stake.GetRect().SetAnchors({0, 0}, {0, 1});
  stake.GetRect().SetOffsets({0, 0}, {300, 0});
  const auto on = [&](auto& widget, float y, Vector2 size) -> auto& {
    return theme::Place(widget, {0, y}, size);
  };
  on(CreateLocalizedText(stake, "tournaments_entry_label", theme::Strong(theme::Pale, 42).Capitals()), 104,
     {270, 60});
  on(theme::CreateIcon(stake, isGems ? "gem" : "coin"), 14, {116, 116});
  on(theme::CreateText(stake, core::FormatNumber(bet, "N0"), theme::Strong(Color::White, 64)), -96,
     {270, 80});
}

core::Tween& Pop(core::Behaviour& widget, float seconds = 0.35f) {
  core::Transform& transform = widget.GetTransform();
  widget.GetObject().SetActive(true);
  transform.SetLocalScale(Vector3::One * 0.01f);
  return core::TweenLocalScale(transform, Vector3::One, seconds).Eased(core::Ease::OutBack);
}
core::Tween& SlideIn(core::Behaviour& widget, float from, float seconds = 0.35f) {
  RectTransform& rect = theme::RectOf(widget);
  widget.GetObject().SetActive(true);
  const Vector2 to = rect.Offset();
  rect.SetOffset(to + Vector2{from, 0});
  return core::TweenTo<Vector2>(
             rect, [&rect] { return rect.Offset(); }, [&rect](Vector2 at) { rect.SetOffset(at); }, to,
             seconds)
      .Eased(core::Ease::OutBack, 0.8f);
}

}  // namespace

// The places of everything above the sheet. They depend on the height of the screen.
struct MatchmakingView::Layout {
  // A distance from the upper edge: a share of the room's height, plus `more`.
  struct Depth {
    float share, more;
    float In(float height) const { return share * height + more; }
    // Returns the Depth that has the wanted distances at two heights. `one` and `other` each are a height of
    // the room and the distance there.
    static Depth Through(Vector2 one, Vector2 other) {
      const float share = (one.y - other.y) / (one.x - other.x);
      return {share, one.y - share * one.x};
    }
  };
  struct Place {
    float across, x;
    Depth depth;
    template <class T>
    T& Pin(T& widget, Vector2 size) const {
      return theme::Pin(widget, {across, 1 - depth.share}, {x, -depth.more}, size);
    }
  };

  float slope;  // tilt of the line between both players, and of the player's half, in degrees
  Depth line;
  Vector2 playersLight;  // relative to the line's middle, and turned with the line
  Place opponentsLight, opponentsHead;
  Depth opponentsFeet;
  bool isOpponentInFront = false;  // of the line
  bool isGiant = false;
  float fullSize, largest;  // the room in which passing champions have scale 1; their largest scale
  Depth playersHead, playersFeet;
  float playerLeftEdge, playerRightEdge;  // from the middle
  ModelPicture::Framing player;
  Place opponent, self, versus, prize, kind;  // `opponent` and `self`: the plates with the players' names
  Vector2 plate = MatchmakingPlayerView::Size;
  float selfComesFrom;                  // how far from the right the player's plate slides in
  float sheet = kSheet, quests = -510;  // during the search: the sheet's height, the quests' place

  static Layout Of(MatchmakingLook look);
  static Layout OfGiant(float screenHeight);
};

MatchmakingView::Layout MatchmakingView::Layout::Of(MatchmakingLook look) {
  if (look == MatchmakingLook::Giant) return OfGiant(Canvas::ScreenSize().y);
  static constexpr Layout layouts[] = {
      {.slope = 10.33f,
       .line = {0.624f, -38},
       .playersLight = {-240, -340},
       .opponentsLight = {0.5f, 238, {0.3f, 0}},
       .opponentsHead = {0.5f, 238, {0.323f, -141}},
       .opponentsFeet = {0.624f, -38},  // behind the line
       .fullSize = 524,
       .largest = 1,
       .playersHead = {0.624f, 2},
       .playersFeet = {1, 20 - kCorner},
       .playerLeftEdge = -562,
       .playerRightEdge = 78,
       .player = {0.9f, 1.98f},
       .opponent = {0, 275, {0.39f, -3}},
       .self = {1, -275, {0.88f, -70}},
       .versus = {0.5f, 0, {0.624f, -38}},
       .prize = {1, -187, {0.903f, -303}},
       .kind = {0, theme::Margin + 215, {0, 380}},
       .selfComesFrom = 600},
      {.slope = -100,
       .line = {0.5f, 0},
       .playersLight = {0, -280},
       .opponentsLight = {0.5f, 270, {0.5f, 0}},
       .opponentsHead = {0.5f, 270, {0, 262}},
       .opponentsFeet = {1, -198},  // behind the opponent's plate
       .isOpponentInFront = true,
       .fullSize = OpponentReel::Size.y,
       .largest = 2,
       .playersHead = {0, 262},
       .playersFeet = {1, -198},
       .playerLeftEdge = -640,
       .playerRightEdge = 100,
       .player = OpponentReel::Whole,
       .opponent = {0.5f, 281, {1, -224}},
       .self = {0.5f, -281, {1, -224}},
       .versus = {0.5f, 0, {1, -558}},
       .prize = {0.5f, 0, {1, -390}},
       .kind = {0.5f, 0, {1, -440}},
       .selfComesFrom = -600},
  };
  static_assert(std::size(layouts) == size_t(MatchmakingLook::Giant));
  return layouts[size_t(look)];
}

// While the sheet is low, the line is lower and the giant larger. Both change back as the sheet rises.
MatchmakingView::Layout MatchmakingView::Layout::OfGiant(float screenHeight) {
  const float waiting = screenHeight - kLowSheet + kCorner, found = screenHeight - kSheet + kCorner;
  const auto depth = [&](Depth first, Depth then) {
    return Depth::Through({waiting, first.In(waiting)}, {found, then.In(found)});
  };
  constexpr float high = 0.643f, low = 0.574f;  // the line's depth, as shares of the room above the sheet
  Layout layout = Of(MatchmakingLook::Halves);
  layout.line = depth({high, 0}, {low, 0});
  layout.opponentsLight = {0.5f, 230, depth({0, 520}, {0, 440})};
  layout.opponentsHead = {0.5f, 293, {0, 16}};
  layout.opponentsFeet = depth({high, 118}, {0.82f, 0});
  layout.fullSize = GiantOpponent::Size.y;
  layout.playersHead = depth({high, 10}, {low, 87});
  layout.playersFeet = depth({1, -37}, {1, 21});
  layout.playerLeftEdge = -562;
  layout.playerRightEdge = -22;
  layout.player = {-0.1f, 1.85f, /*hasGround=*/true};
  layout.opponent.depth = depth({high, -84}, {low, -84});
  layout.self.depth = {1, -202};
  layout.versus.depth = depth({high, 40}, {low, 40});
  layout.plate.y = 150;  // lower, as neither trophies nor clubs are shown
  layout.sheet = kLowSheet;
  layout.quests = -119;
  layout.isGiant = true;
  return layout;
}

MatchmakingView& MatchmakingView::Create(MatchmakingLook look) {
  auto& view = Canvas::Create("MatchmakingView").GetObject().Add<MatchmakingView>();
  view._layout = std::make_shared<Layout>(Layout::Of(look));
  theme::CreateBackground(view, Surface({Rgb(0x12409E), theme::Shade}));
  view._halves = &CreatePlace(view, "Halves");
  view.BuildOpponentHalf();
  view.BuildPlayerHalf();
  view.BuildSheet();
  view.SetSheetHeight(view._layout->sheet);
  return view;
}

void MatchmakingView::BuildOpponentHalf() {
  Image& ground = theme::CreatePanel(
      *_halves, {}, Surface(Fill({{0, Rgb(0xC12B13)}, {0.64f, Rgb(0xFFA23A)}, {1, Rgb(0xFFA23A)}})));
  ground.GetRect().Fill();
  ground.GetObject().Add<RectMask>();
  const Layout::Place& light = _layout->opponentsLight;
  AddRays(ground, {light.across, 1 - light.depth.share}, {light.x, -light.depth.more});
  if (_layout->isGiant) {
    _giant = &GiantOpponent::Create(ground);
    _layout->opponentsHead.Pin(*_giant, GiantOpponent::Size);
    return;
  }
  _reel = &OpponentReel::Create(ground);
  theme::RectOf(*_reel).SetPivot({0.5f, 1});
  _layout->opponentsHead.Pin(*_reel, OpponentReel::Size);
}

void MatchmakingView::BuildPlayerHalf() {
  constexpr Vector2 size{7600, 4000};  // enough for the widest windows, whatever the slope
  constexpr float fade = 700 / size.y;
  const Layout& layout = *_layout;
  const core::Quaternion slope = core::Quaternion::Euler(0, 0, layout.slope);
  const Layout::Place middle{0.5f, 0, layout.line};
  _playerHalf = &CreatePlace(*_halves, "PlayerHalf");
  Image& ground = theme::CreatePanel(
      *_playerHalf, {}, Surface(Fill({{0, Rgb(0x3FB2FF)}, {fade, Rgb(0x1347C1)}, {1, Rgb(0x1347C1)}})));
  ground.GetRect().SetPivot({0.5f, 1});
  middle.Pin(ground, size);
  ground.GetTransform().SetLocalRotation(slope);
  ground.GetObject().Add<ShapeMask>();
  if (!layout.isGiant) AddRays(ground, {0.5f, 1}, layout.playersLight);
  const auto line = [&](float height, float up, Color color) {
    Image& stripe = middle.Pin(theme::CreatePanel(*_playerHalf, {}, Surface(color)), {size.x, height});
    stripe.takesTouches = false;
    stripe.GetTransform().SetLocalRotation(slope);
    const Vector3 aside = slope * Vector3{0, up, 0};
    stripe.GetRect().SetOffset(stripe.GetRect().Offset() + Vector2{aside.x, aside.y});
  };
  line(34, -4, theme::Shade.WithAlpha(0.35f));
  line(18, 0, Rgb(0xFFE14A));
  line(7, 2, Color::White);
  if (layout.isOpponentInFront) _reel->GetTransform().SetParent(_playerHalf.Get(), false);
  if (layout.isGiant) AddShade(ground);

  RectTransform& place = CreatePlace(*_playerHalf, "Player");
  place.SetAnchors({0.5f, 1 - layout.playersFeet.share}, {0.5f, 1 - layout.playersHead.share});
  place.SetOffsets({layout.playerLeftEdge, -layout.playersFeet.more},
                   {layout.playerRightEdge, -layout.playersHead.more});
  if (layout.isGiant)
    theme::Place(theme::CreateIcon(place, "glow"), {}, {760, 760}).color = Rgb(0xBFE8FF, 0.7f);
  _player = &CharacterPicture::Create(place, place.Size(), layout.player);
  theme::RectOf(*_player).Fill();

  RectTransform& room = theme::CreatePageRoom(*_halves);  // keeps the plates beside the champions
  _opponentView = &MatchmakingPlayerView::Create(room, Tone::Opponent);
  layout.opponent.Pin(*_opponentView, layout.plate).GetObject().SetActive(false);
  _playerView = &MatchmakingPlayerView::Create(room, Tone::Player);
  layout.self.Pin(*_playerView, layout.plate);

  Image& versus = theme::CreatePanel(
      *_halves, {}, Surface(Fill(Rgb(0x2F7BFF), theme::Navy), 116).Border(12).Shadow(20, 10));
  versus.takesTouches = false;
  CreateLocalizedText(versus, "matchmaking_versus", theme::GoldTitle(118)).GetRect().Fill(18, 0, 18, 0);
  _versus = &layout.versus.Pin(versus, {232, 232});

  Image& prize = theme::CreatePanel(
      room, {}, Surface(Fill(Rgb(0x174CB0), Rgb(0x061B4E)), 46).Border(6, Rgb(0xFFD23A)).Shadow(14, 8));
  prize.takesTouches = false;
  prize.GetObject().name = "Prize";
  _prizeIcon = &theme::Pin(theme::CreateIcon(prize, "coin"), {0, 0.5f}, {50, 0}, {84, 84});
  Text& label = CreateLocalizedText(prize, "matchmaking_prize", theme::Strong(theme::PaleGold, 28));
  label.GetRect().Fill(96, 50, 20, 8);
  _prizeAmount = &theme::CreateText(prize, "", theme::Strong(Color::White, 48));
  _prizeAmount->GetRect().Fill(96, 4, 20, 32);
  _prize = &layout.prize.Pin(prize, {295, 92});
  for (Image* later : {&versus, &prize}) later->GetObject().SetActive(false);

  RectTransform& free = CreatePlace(*_halves, "Free");
  free.GetObject().Add<foundation::SafeArea>().top.enabled = true;
  auto& kind = CreatePlace(free, "Kind").GetObject().Add<Group>();
  _kindPlace = &theme::RectOf(layout.kind.Pin(kind, {430, 190}));
  // The strip behind the title ends before the passing champions' faces.
  Image& strip = theme::CreatePanel(free, {}, Surface(theme::Night.WithAlpha(0.7f), 46));
  strip.takesTouches = false;
  strip.GetRect().SetAnchors({0, 1}, {0, 1});
  strip.GetRect().SetOffsets({-60, -254}, {600, -184});
  _heading = &strip.GetRect();
  auto& title = CreatePlace(free, "Title").GetObject().Add<Row>(StackStyle{.align = 0});
  theme::Pin(title, {0, 1}, {theme::Margin + 522, -219}, {1045, 70});  // below the wallet
  const theme::Lettering lettering = theme::Caption(Tone::Opponent, 52).At(Align::Left).Capitals();
  RectTransform& search = RectTransform::Create("Search", &title.GetTransform());
  MirrorForLanguage(search);  // the dots follow the text in any writing direction
  search.GetObject().Add<Row>();
  _textSearching = &CreateLocalizedText(search, "matchmaking_finding_opponent_text", lettering);
  _dots = &theme::CreateText(search, "", lettering);
  _dots->GetRect().SetHints({.least = {80, -1}, .preferred = {80, -1}});
  _textFound = &CreateLocalizedText(title, "matchmaking_opponent_found", lettering);
  _textFound->GetObject().SetActive(false);
  if (_giant) LayGiantsHand(free);
}

// Lays the giant's hand on the line between both players, to the giant's left. The giant's words show in
// `free`, below the title.
void MatchmakingView::LayGiantsHand(theme::Parent free) {
  constexpr float x = 436;
  const float up = x * std::tan(_layout->slope * core::kDegreesToRadians);
  RectTransform& place = RectTransform::Create("GiantsHand", _playerHalf.Get());
  const core::Vector2 anchor{0.5f, 1 - _layout->line.share};
  place.SetAnchors(anchor, anchor);
  place.SetOffset({x, up - _layout->line.more});
  place.SetLocalRotation(core::Quaternion::Euler(0, 0, _layout->slope));
  _giant->SetFront(place, free);
  _giant->Leaned.Add<&MatchmakingView::OnGiantLeaned>(this);
}

void MatchmakingView::OnGiantLeaned() {
  constexpr float jump = 12, seconds = 0.2f;
  core::Tween::Run(*_playerHalf, seconds, [half = _playerHalf](float progress) {
    half->SetOffset({0, jump * std::sin(core::kPi * progress)});
  });
  GiantLeaned();
}

void MatchmakingView::BuildSheet() {
  _sheet = &theme::CreatePanel(*this, {}, Surface(Fill(Rgb(0x174CB0), Rgb(0x061B4E))).Round(kCorner, 0));
  _sheet->GetObject().name = "Sheet";
  _sheet->GetRect().SetAnchors({0, 0}, {1, 0});
  _sheet->GetRect().SetPivot({0.5f, 0});
  Image& edge = theme::CreatePanel(*_sheet, {}, Surface(Rgb(0x8FC4FF, 0.8f), 3));
  edge.takesTouches = false;
  edge.GetRect().SetAnchors({0, 1}, {1, 1});
  edge.GetRect().SetOffsets({kCorner, -6}, {-kCorner, 0});

  auto& time = CreatePlace(*_sheet, "EstimatedTime").GetObject().Add<Column>();
  constexpr float kLarge = 1.4f;  // the time has the sheet to itself, unless something is placed below it
  _estimatedTime = &theme::RectOf(theme::Pin(time, {0.5f, 1}, {0, -250}, {900, 120}));
  _estimatedTime->SetLocalScale(Vector3::One * kLarge);
  CreateLocalizedText(time, "matchmaking_estimated_time_label", theme::Plain(theme::Pale, 40));
  _estimatedTimeValue = &theme::CreateText(time, "", theme::Strong(Color::White, 60));
  _estimatedTime->GetObject().SetActive(false);

  _quests =
      &theme::Pin(QuestsWheelView::Create(*_sheet), {0.5f, 1}, {0, _layout->quests}, QuestsWheelView::Size);

  _cancelButton = &CreateTextButton(*_sheet, "Cancel", "popup_button_cancel", theme::ButtonStyle::Red);
  _cancelButton->SoundType = ButtonSoundType::Back;
  theme::Pin(*_cancelButton, {0.5f, 0}, {0, 229}, {601, 150});
  _cancelButton->Clicked.Add<&MatchmakingView::CancelClicked>(this);

  _statsView = &PanelCompareStatsView::Create(*_sheet, CompareLook::Light);
  theme::RectOf(*_statsView).SetPivot({0.5f, 1});
  theme::Pin(*_statsView, {0.5f, 1}, {0, -26}, {PanelCompareStatsView::LightWidth, 536});
  _statsView->GetObject().SetActive(false);
  _capPill = &theme::Pin(theme::CreatePill(*_sheet, ""), {0.5f, 1}, {0, 0}, {401, 68});
  _capPill->GetObject().SetActive(false);

  _stringPlace = &RectTransform::Create("Strings", &_sheet->GetTransform());
  _stringPlace->SetAnchors({0.5f, 0}, {0.5f, 0});
  _stringPlace->SetPivot({0.5f, 0});
  _stringPlace->SetOffsets({-562, 150}, {562, 500});  // above the cards, also on tablets
  _clockHolder = &theme::CreatePanel(*_stringPlace, {}, Surface(theme::Shade.WithAlpha(0.8f), 50));
  theme::Pin(*_clockHolder, {1, 1}, {-93, -34}, {100, 100});
  _clockHolder->takesTouches = false;
  _clock = &theme::CreateIcon(*_clockHolder, "ring", 96);
  _clock->color = Rgb(0xFFD23A);
  _clock->type = Image::Type::Filled;
  _seconds = &theme::CreateText(*_clockHolder, "", theme::Strong(Color::White, 48));
  _startsIn = &CreateLocalizedText(*_stringPlace, "matchmaking_starts_in",
                                   theme::Plain(theme::Pale, 36).At(Align::Right));
  theme::Pin(*_startsIn, {1, 1}, {-325, -34}, {320, 70});
  _stringPlace->GetObject().SetActive(false);
}

void MatchmakingView::SetStatsBackgroundColor(Color color) {
  _sheet->surface.fill = Fill(color, core::Lerp(color, theme::Shade, 0.75f));
}

void MatchmakingView::SetSheetHeight(float height) {
  _sheet->GetRect().SetOffsets({0, 0}, {0, height});
  _halves->SetOffsets({0, height - kCorner}, {0, 0});
  // On low screens, passing champions are smaller. Otherwise only their legs would show.
  const float halves = _halves->Size().y;
  const float room = _layout->opponentsFeet.In(halves) - _layout->opponentsHead.depth.In(halves);
  const float scale = std::min(room / _layout->fullSize, _layout->largest);
  if (_giant)
    _giant->SetScale(scale);
  else
    _reel->GetTransform().SetLocalScale(Vector3::One * scale);
}

void MatchmakingView::RaiseSheet(float height) {
  if (!_layout->isGiant) return SetSheetHeight(height);
  core::TweenTo<float>(
      *this, [this] { return theme::RectOf(*_sheet).Size().y; }, [this](float now) { SetSheetHeight(now); },
      height, 0.35f);
}

// The search

void MatchmakingView::SetupPlayer(const MatchmakingPlayer& player, const assets::Look& look) {
  _playerView->Setup(player);
  if (_giant) _player->Turn(-130);  // towards the giant, with the back to the viewer
  _player->Setup(_giant ? look.FacingGiant() : look);
  SlideIn(*_playerView, _layout->selfComesFrom).Delayed(0.2f);
}

void MatchmakingView::SetCharacterPool(std::vector<assets::Look> pool) { _reel->SetPool(std::move(pool)); }

void MatchmakingView::SetOpponent(const assets::Look& look, std::string_view headingKey,
                                  std::string_view messageKey) {
  _isOpponentKnown = true;
  _textSearching->GetTransform().Parent()->GetObject().SetActive(false);
  Localizer::ApplyLocalization(_textFound.Get(), std::string(headingKey));
  _textFound->GetObject().SetActive(true);
  if (_giant)
    _giant->Rise(look, messageKey.empty() ? LocalizedString() : Localizer::Localize(messageKey));
  else
    _reel->Show(look);
}

void MatchmakingView::SetPrize(int32_t prize, int32_t bet, bool isGems) {
  _hasPrize = prize > 0;
  _prizeIcon->sprite = Sprites::Find(isGems ? "gem" : "coin");
  _prizeAmount->SetText(core::FormatNumber(prize, "N0"));
  if (_hasPrize) ShowStake(RecreateWaitPlace(), prize, bet, isGems);
}

RectTransform& MatchmakingView::RecreateWaitPlace() {
  if (_waitPlace) _waitPlace->GetObject().DestroyNow();
  _waitPlace = &RectTransform::Create("Wait", &_sheet->GetTransform());
  _waitPlace->GetObject().SetActive(!_matchFound);
  _waitPlace->SetAnchors({0.5f, 1}, {0.5f, 1});
  _waitPlace->SetSize(kWaitPlace);
  _waitPlace->SetOffset({0, -370});
  _estimatedTime->SetLocalScale(Vector3::One);
  _estimatedTime->SetOffset({0, -104});
  theme::RectOf(*_quests).SetOffset({0, -660});
  return *_waitPlace;
}

void MatchmakingView::SetCapText(std::string_view capTextKey) {
  Localizer::ApplyLocalization(&theme::CaptionOf(*_capPill), capTextKey);
  _isCapped = true;
}

void MatchmakingView::HideCancel(float seconds) {
  _cancelButton->GetObject().SetActive(false);
  _cancelIn = std::max(seconds, 0.f);
}
void MatchmakingView::HideCancelForever() {
  _hideCancelForever = true;
  _cancelButton->GetObject().SetActive(false);
}
bool MatchmakingView::CancelButtonVisible() const { return _cancelButton->GetObject().IsActive(); }

void MatchmakingView::SetEstimatedTime(double seconds) {
  if (seconds <= 0 || _matchFound) return;
  _remainingTime = static_cast<float>(seconds);
  Pop(*_estimatedTimeValue);
  _estimatedTime->GetObject().SetActive(true);
  UpdateEstimatedTime();
}

void MatchmakingView::Update() {
  const float delta = core::Time::UnscaledDelta();
  _waitTime += delta;
  if (!_matchFound) UpdateDots();
  if (_cancelIn >= 0 && (_cancelIn -= delta) < 0 && !_hideCancelForever) Pop(*_cancelButton);
  if (_counting) {
    _matchStartingTime -= delta;
    UpdateCountdown();
  }
  if (_remainingTime > 0 && !_matchFound) {
    _remainingTime -= delta;
    UpdateEstimatedTime();
  }
}

void MatchmakingView::UpdateDots() {
  const auto count = static_cast<size_t>(std::nearbyint((_waitTime + 0.5f) * 2)) % 3 + 1;
  _dots->SetText(std::string_view("...").substr(0, count));
}

void MatchmakingView::UpdateEstimatedTime() {
  if (_remainingTime <= 0)
    _estimatedTime->GetObject().SetActive(false);
  else
    _estimatedTimeValue->SetText(MetagameUtil::PrettyStringFromSeconds(static_cast<int64_t>(_remainingTime)));
}

// The opponent

core::Task<> MatchmakingView::ShowOpponent(MatchmakingPlayer player, MatchmakingPlayer opponent,
                                           const assets::Look& look, const Lineup& players,
                                           const Lineup& opponents, float slowdownFactor) {
  _matchFound = true;
  HideCancelForever();
  auto& kind = *_kindPlace->GetObject().Get<Group>();
  core::TweenTo(kind, kind.alpha, 0, 0.25f);
  _playerView->Setup(player);
  _opponentView->Setup(opponent);
  if (player.SignatureMoveLevel && !opponent.SignatureMoveLevel && !_giant)
    _opponentView->ShowNoSignatureMove();
  if (opponent.SignatureMoveLevel && !player.SignatureMoveLevel) _playerView->ShowNoSignatureMove();
  const auto powerOf = [](const Lineup& lineup) {
    float power = 0;
    for (const ItemAttributeData& attribute : lineup.Attributes) power += attribute.StartValue();
    return static_cast<int32_t>(power);
  };
  _statsView->SetupDeckPower(powerOf(players), powerOf(opponents));
  _statsView->SetupAttributes(players.Attributes, opponents.Attributes, slowdownFactor);
  _statsView->ShowChanges(CompareSide::Player, players.Attributes, players.Usual);
  _statsView->ShowChanges(CompareSide::Opponent, opponents.Attributes, opponents.Usual);
  const bool hasDrinks = players.EnergyDrinks > 0 || opponents.EnergyDrinks > 0;
  if (hasDrinks) AddEnergyDrinks(players.EnergyDrinks, opponents.EnergyDrinks);
  RaiseSheet(hasDrinks ? kSheet + kDrinksRow : kSheet);

  const core::CompletionSource<> shown;
  const auto show = [this, shown] {
    _textSearching->GetObject().SetActive(false);
    _dots->GetObject().SetActive(false);
    _estimatedTime->GetObject().SetActive(false);
    if (_keepsQuests)
      theme::Pin(*_quests, {0.5f, 0}, {0, 290}, QuestsWheelView::Size);
    else
      _quests->GetObject().SetActive(false);
    if (_waitPlace) _waitPlace->GetObject().SetActive(false);
    if (!_isOpponentKnown) Pop(*_textFound);
    // On low screens with a camera hole, the heading would cover the opponent's name.
    if (_heading->WorldRect().YMin() < theme::RectOf(*_opponentView).WorldRect().YMax())
      _heading->Parent()->GetObject().SetActive(false);
    SlideIn(*_opponentView, -_layout->selfComesFrom);
    Pop(*_versus, 0.4f);
    if (_hasPrize) Pop(*_prize).Delayed(0.35f);
    Pop(*_statsView).OnEnd([this, shown] {
      if (_isCapped) Pop(*_capPill);
      shown.Complete();
    });
  };
  if (_isOpponentKnown) {
    if (_giant) _giant->FallSilent();
    show();
  } else {
    Own(_reel->Landed.Add(show));
    _reel->Stop(look);
  }
  return shown.GetTask();
}

// Adds a row for the energy drinks that both players have brought.
void MatchmakingView::AddEnergyDrinks(int32_t player, int32_t opponent) {
  Image& row = theme::CreatePanel(*_statsView, {997, 64}, Surface(Rgb(0x8FB0E8, 0.2f), 18));
  row.takesTouches = false;
  theme::CreateIcon(row, "energy_drink", 58);
  const auto count = [&](float side, int32_t drinks) {
    Text& text = theme::CreateText(row, std::to_string(drinks), theme::Strong(theme::Ink, 50));
    theme::Pin(text, {side, 0.5f}, {side > 0 ? -99.f : 99.f, 0}, {130, 60});
  };
  count(0, player);
  count(1, opponent);
}

core::Task<> MatchmakingView::CountDown(float seconds) {
  if (seconds <= 0) return core::Task<>::Completed();
  _matchStartingTime = _matchStartingDelay = seconds;
  _counting.emplace();
  _stringPlace->GetObject().SetActive(true);
  UpdateCountdown();
  return _counting ? _counting->GetTask() : core::Task<>::Completed();
}

void MatchmakingView::UpdateCountdown() {
  const float left = std::max(_matchStartingTime, 0.f);
  _clock->fillAmount = left / _matchStartingDelay;
  _seconds->SetText(std::to_string(static_cast<int32_t>(std::ceil(left))));
  CountingDown(left, _clock->fillAmount);
  if (_matchStartingTime > 0) return;
  // Shown until the server knows both players' strings and the court is built.
  _clockHolder->GetObject().SetActive(false);
  Localizer::ApplyLocalization(_startsIn.Get(), Localizer::Localize("match_preparing"));
  theme::Pin(*_startsIn, {1, 1}, {-253, -34}, {420, 70});
  const auto counted = std::exchange(_counting, std::nullopt);
  counted->Complete();
}

core::Task<> MatchmakingView::PlayExitSequenceAnimation() {
  const core::CompletionSource<> gone;
  auto& group = GetObject().Add<Group>();
  core::TweenTo(group, group.alpha, 0, 0.25f).OnEnd([gone] { gone.Complete(); });
  return gone.GetTask();
}

}  // namespace ui
