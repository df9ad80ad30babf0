#include "ui/screens/tournament/tournament_header.h"

#include "assets/characters/look.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/screens/common/character_picture.h"

namespace ui {

using metagame::TournamentRoundType;

static void PlaceWithin(RectTransform& rect, const std::optional<TournamentAssets::Area>& area,
                        float scale = 1, float spread = 1) {
  if (!area) return rect.Fill();
  rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  rect.SetSize({scale * area->Width, scale * area->Height});
  rect.SetOffset({spread * area->X, scale * area->Y});
}

// The name

TournamentLogoView& TournamentLogoView::Create(theme::Parent parent, TournamentPlace place) {
  RectTransform& rect = RectTransform::Create("TournamentLogoView", &parent.transform);
  rect.SetSize(Size);
  auto& logo = rect.GetObject().Add<TournamentLogoView>();
  logo._place = place;
  RectTransform& body = RectTransform::Create("Body", &rect);
  logo._body = &body;
  logo._picture = &theme::CreateIcon(body, "");
  logo._picture->GetRect().Fill();
  logo._smallLogo = &theme::Pin(theme::CreateIcon(body, ""), {0, 0.5f}, {74, 0}, {150, 150});
  const auto line = [&](theme::Lettering lettering, float bottom, float top) {
    lettering.style.leastScale = 0.4f;
    Text& text = theme::CreateText(body, "", lettering.At(Align::Left));
    text.GetRect().Fill(168, bottom, 0, top);
    return &text;
  };
  logo._firstLine = line(theme::Title(66), 108, 2);
  logo._lastLine = line(theme::GoldTitle(104), 2, 70);
  return logo;
}

void TournamentLogoView::SetCustomization(const TournamentAssets& assets) {
  const TournamentAssets::LogoCustomizable& logo = assets.LogoAt(_place);
  const bool hasPicture = !logo.LogoImage.empty();
  PlaceWithin(*_body, logo.LogoArea);
  _picture->GetObject().SetActive(hasPicture);
  for (core::Behaviour* words :
       std::initializer_list<core::Behaviour*>{_smallLogo.Get(), _firstLine.Get(), _lastLine.Get()})
    words->GetObject().SetActive(!hasPicture);
  if (hasPicture) {
    _picture->sprite = Sprites::Find(logo.LogoImage);
    return;
  }
  _smallLogo->sprite = Sprites::Find(assets.SmallLogoImage);
  if (assets.LogoGradient) _firstLine->look.fill = _lastLine->look.fill = assets.LogoGradient->Evaluate(0.5f);
  const LocalizedString name = ToUpper(Localizer::Localize(logo.LogoText));
  const size_t end = name.Text.find('\n');
  const std::string_view words = name.Text;
  const auto show = [&](Text& line, std::string_view part) {
    Localizer::ApplyLocalization(&line, LocalizedString(part, name.Language));
  };
  show(*_firstLine, end == words.npos ? "" : words.substr(0, end));
  show(*_lastLine, end == words.npos ? words : words.substr(end + 1));
}

void TournamentLogoView::SetOutline(core::Color color) {
  for (Text* words : {_firstLine.Get(), _lastLine.Get()})
    words->look.outlineColor = words->look.shadowColor = color;
}

// The rounds

TournamentTimelineView& TournamentTimelineView::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("TournamentTimelineView", &parent.transform);
  rect.GetObject().Add<Row>(StackStyle{.spacing = 19, .stretch = true});
  return rect.GetObject().Add<TournamentTimelineView>();
}

void TournamentTimelineView::Setup(const metagame::Tournament& tournament) {
  for (const Step& step : _steps) step.plate->GetObject().DestroyNow();
  _steps.clear();
  _flagPill = nullptr;
  _isFootball = tournament.IsFootballTournament();
  for (const metagame::TournamentRound& round : tournament.Rounds) {
    if (std::ranges::count(_steps, round.RoundType, &Step::type) > 0) continue;
    const auto last = std::find_if(tournament.Rounds.rbegin(), tournament.Rounds.rend(),
                                   [&](const auto& other) { return other.RoundType == round.RoundType; });
    if (!_steps.empty()) {
      Image& connector = theme::CreatePanel(*_steps.back().plate, {}, Surface(core::Color::White, 5));
      theme::Pin(connector, {1, 0.5f}, {10, 0}, {24, 10}).takesTouches = false;
    }
    Image& plate = theme::CreatePanel(*this, {}, {});
    plate.GetObject().name = core::Name(round.RoundType);
    plate.takesTouches = false;
    plate.GetRect().SetHints({.flexible = {1, -1}});
    Step step{.type = round.RoundType, .plate = &plate};
    step.marker = &theme::Pin(theme::CreateIcon(plate, ""), {0, 0.5f}, {52, 0}, {58, 58});
    const auto text = [&](theme::Lettering lettering, float bottom, float top) {
      lettering.style.leastScale = 0.5f;
      Text& made = theme::CreateText(plate, "", lettering);
      made.GetRect().Fill(88, bottom, 18, top);
      return &made;
    };
    step.name = text(theme::Strong(core::Color::White, 40), 50, 12);
    step.period = text(theme::Plain(core::Color::White, 32), 12, 60);
    Localizer::ApplyLocalization(
        step.name.Get(), ToUpper(Localizer::Localize(
                             metagame::TournamentRoundExtensions::GetName(round.RoundType, _isFootball))));
    Localizer::ApplyLocalization(
        step.period.Get(),
        ToUpper(LocalizedString(MetagameUtil::TournamentDateFormat(round.StartDate, last->EndDate, false))));
    _steps.push_back(std::move(step));
  }
  Paint();
}

void TournamentTimelineView::SetCustomization(const TournamentAssets& assets) {
  _assets = assets;
  Paint();
}

void TournamentTimelineView::SetActiveRound(TournamentRoundType type) {
  if (std::exchange(_active, type) != type) Paint();
}

void TournamentTimelineView::SetFlag(FlagType flag) {
  if (std::exchange(_flag, flag) != flag) Paint();
}

void TournamentTimelineView::Paint() {
  for (const Step& step : _steps) {
    const bool isActive = step.type == _active;
    step.plate->surface =
        Surface(Fill::Of(isActive ? _assets.TimelineActiveColor : _assets.TimelineInactiveColor), 32)
            .Border(isActive ? 5.f : 3.f, _assets.TimelineFrameStroke)
            .Shadow(8, 8);
    const core::Color ink = isActive ? _assets.TimelineActiveTextColor : _assets.TimelineInactiveTextColor;
    for (const auto& text : {step.name, step.period}) text->look.fill = Fill(ink);
    step.marker->sprite = Sprites::Find(!isActive ? "disc" : _isFootball ? "football" : "ball");
    step.marker->color = isActive ? core::Color::White : _assets.BackgroundGradient.Evaluate(1);
  }
  if (_flagPill) _flagPill->GetObject().DestroyNow();
  _flagPill = nullptr;
  if (_flag == FlagType::None || _steps.empty()) return;
  static constexpr const char* texts[] = {"", "tournaments_entry_over", "tournaments_not_qualified",
                                          "tournaments_not_qualified", "tournaments_finished"};
  static_assert(std::size(texts) == core::MemberCount<FlagType>());
  const size_t at = _flag == FlagType::Finished        ? _steps.size() - 1
                    : _flag == FlagType::NotQualified2 ? std::min<size_t>(1, _steps.size() - 1)
                                                       : 0;
  const theme::Tone& tone = _flag == FlagType::Finished ? theme::Tone::Green : theme::Tone::Red;
  _flagPill = &theme::Pin(theme::CreatePill(*_steps[at].plate, "", tone), {0.5f, 1}, {0, 24}, {330, 56});
  Localizer::ApplyLocalization(&theme::CaptionOf(*_flagPill), texts[size_t(_flag)]);
}

// The whole header

static constexpr float kWallet = 176;  // height of the wallet, which covers the header's upper part

TournamentHeaderView& TournamentHeaderView::Create(theme::Parent parent, TournamentPlace place) {
  RectTransform& rect = RectTransform::Create("TournamentHeaderView", &parent.transform);
  rect.Fill();
  auto& header = rect.GetObject().Add<TournamentHeaderView>();
  header._place = place;

  constexpr float above = 300;  // the background reaches up to the screen's edge
  Image& ground = theme::CreatePanel(rect, {}, {});
  ground.GetRect().Fill(0, 0, 0, -above);
  ground.GetObject().Add<RectMask>();
  header._ground = &ground;
  header._picture = &theme::CreateIcon(ground, "");
  header._picture->GetRect().Fill(0, 0, 0, above);
  theme::Pin(theme::CreateIcon(ground, "rays"), {0.69f, 0}, {0, 280}, {2400, 2400}).color =
      core::Color::White.WithAlpha(0.16f);
  RectTransform& overlay = RectTransform::Create("Overlay", &ground.GetTransform());
  overlay.Fill(0, 0, 0, above);
  header._overlay = &theme::CreateIcon(overlay, "");
  header._glow = &theme::Pin(theme::CreateIcon(ground, "glow"), {0.8f, 0}, {0, 260}, {760, 760});

  RectTransform& stage = RectTransform::Create("Stage", &ground.GetTransform());
  stage.SetAnchors({1, 0}, {1, 1});
  stage.SetOffsets({-530, 0}, {162, -above - kWallet});  // keeps the racket off the name
  RectTransform& standing = RectTransform::Create("Character", &stage);
  header._characterFade = &standing.GetObject().Add<RectMask>();
  header._characterFade->softness = {50, 50};
  header._character = &CharacterPicture::Create(standing, {}, {0.98f, 2.0f});
  theme::RectOf(*header._character).Fill();
  header._characterImage = &theme::CreateIcon(standing, "");
  header._characterImage->GetRect().Fill();

  Image& foot =
      theme::CreatePanel(ground, {}, Surface(Fill{theme::Shade.WithAlpha(0), theme::Shade.WithAlpha(0.7f)}));
  foot.GetRect().SetAnchors({0, 0}, {1, 0});
  foot.GetRect().SetOffsets({0, 0}, {0, 200});
  foot.takesTouches = false;
  header._shade = &theme::CreatePanel(ground, {}, Surface(theme::Shade.WithAlpha(0.5f)));
  header._shade->GetRect().Fill();
  header._shade->takesTouches = false;
  header.SetActive(true);

  constexpr core::Vector2 name{536, TournamentLogoView::Size.y};  // ends where the champion's racket begins
  header._logo = &theme::Pin(TournamentLogoView::Create(rect, place), {0, 1},
                             {theme::Margin + 18 + name.x / 2, -306}, name);
  header._timeline = &TournamentTimelineView::Create(rect);
  RectTransform& timeline = theme::RectOf(*header._timeline);
  timeline.SetAnchors({0, 0}, {1, 0});
  timeline.SetOffsets({theme::Margin, 18}, {-theme::Margin, 18 + TournamentTimelineView::Height});
  rect.Resized.Add<&TournamentHeaderView::PlacePictures>(&header);
  return header;
}

void TournamentHeaderView::SetCustomization(const Services& services, const TournamentAssets& assets) {
  const TournamentAssets::CharacterCustomizable& character = assets.CharacterAt(_place);
  _ground->surface = Surface(Fill::Of(assets.BackgroundGradientAt(_place)));
  for (const auto& [image, name] : {std::pair(_picture, assets.BackgroundImageAt(_place)),
                                    {_overlay, assets.OverlayImage},
                                    {_characterImage, character.CharacterImage}}) {
    image->GetObject().SetActive(!name.empty());
    image->sprite = Sprites::Find(name);
  }
  _overlayArea = assets.OverlayArea;
  _characterArea = character.CharacterArea;
  PlacePictures();
  _glow->color = character.CharacterGlowColor;
  _characterFade->SetEnabled(character.CharacterFade);
  _character->GetObject().SetActive(character.CharacterImage.empty());
  if (character.CharacterImage.empty()) _character->Setup(ChampionOf(services, assets, _place));
  _logo->SetCustomization(assets);
  _timeline->SetCustomization(assets);
}

// Operators place the pictures on a phone's header of full height. On lower headers the pictures are smaller,
// to stay below the wallet. On tablets the overlay follows the champion to the side.
void TournamentHeaderView::PlacePictures() {
  constexpr float phone = 1125;
  const core::Vector2 size = theme::RectOf(*this).Size();
  const float scale = std::clamp((size.y - kWallet) / (Height - kWallet), 0.5f, 1.f);
  PlaceWithin(_overlay->GetRect(), _overlayArea, scale, std::max(1.f, size.x / phone));
  PlaceWithin(theme::RectOf(*_characterFade), _characterArea, scale);
}

void TournamentHeaderView::SetActive(bool active) { _shade->GetObject().SetActive(!active); }

}  // namespace ui
