/*
 * Lays out the battle pass screen and dresses it in the colours and pictures of a season. Create
 * builds the widgets once: a header with name, character, clock and buy button, then the tabs, the
 * progress strip and the page. Their seasonal look comes from Customize, which needs the tabs to
 * have been added already. The other setters fill in the season, the character, the time and the
 * buttons, and clicks on the buttons leave as events.
 */
#include "ui/screens/season/battle_pass_view.h"

#include "engine/ui/layout.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/fx/fx_action_player.h"
#include "ui/kit/fx/fx_effects.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/metagame_util.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/season/battle_pass_progress_bar.h"

namespace ui {

using core::Color;
using theme::Pin;

namespace {

// Distances from the lower edge of the screen's own header.
constexpr float kTabs = 404, kStrip = kTabs + BattlePassTabCellView::Height, kStripHeight = 128, kEdge = 6,
                kPage = kStrip + kStripHeight + kEdge;
// The place is the middle of the picture, measured from the upper right corner. So the picture
// reaches 128 past the right edge: -262 + 390.
constexpr core::Vector2 kCharacter{780, 600}, kCharacterPlace{-262, -222};
// Half the width of 520 plus the margin puts the logo's left edge on the margin.
constexpr core::Vector2 kLogo{520, 206}, kLogoPlace{theme::Margin + 260, -175};

// Stretches `rect` across its parent's width.
RectTransform& Span(RectTransform& rect, float above, float height) {
  // With 404 above and a height of 108, the lower edge lies at -512 and the upper one at -404.
  rect.SetAnchors({0, 1}, {1, 1});
  rect.SetOffsets({0, -above - height}, {0, -above});
  return rect;
}

}  // namespace

BattlePassView& BattlePassView::Create() {
  auto& view = ScreenView::Create<BattlePassView>("BattlePassView", theme::SeasonScreen);
  view.FillWindow();
  view.BuildHeader();
  view.BuildTabs();
  view._transitionEnter = &view.GetObject().Add<FxActionPlayer>();
  view._transitionEnter->AddAction({std::make_shared<FxAlphaEffect>(), &view.Content().GetObject(), 0.25});
  return view;
}

// The pieces on Content hang from its upper edge, so a negative y goes down.
void BattlePassView::BuildHeader() {
  _picture = &theme::CreateIcon(Ground(), "");
  _leftBar = &theme::CreatePanel(Content(), {}, Surface());  // behind the texts
  _leftBar->takesTouches = false;
  _leftBar->GetRect().SetAnchors({0, 1}, {0, 1});
  // The width is twice the distance to the logo's middle, so the logo sits in the middle of the
  // bar.
  _leftBar->GetRect().SetOffsets({0, -kTabs},
                                 {2 * kLogoPlace.x, 2 * HeaderHeight});  // also covers a phone's camera area
  Image& light = Pin(theme::CreateIcon(Content(), "glow"), {1, 1}, {-275, -220}, {840, 840});
  light.color = theme::Rgb(0xFFD9FF, 0.55f);
  light.takesTouches = false;
  _character = &Pin(CharacterPicture::Create(Content(), kCharacter, {0.85f, 2.0f}), {1, 1}, kCharacterPlace,
                    kCharacter);
  // Shares its place with _character; Customize shows one of the two, depending on whether the
  // look names a picture.
  _characterImage = &Pin(theme::CreateIcon(Content(), ""), {1, 1}, kCharacterPlace, kCharacter);

  const auto line = [&](const theme::Lettering& lettering, float above, float height, float width) -> Text& {
    theme::Lettering fitting = lettering;
    Text& text = theme::CreateText(Content(), "", fitting.At(Align::Left));
    text.GetRect().SetAnchors({0, 1}, {0, 1});
    text.GetRect().SetOffsets({theme::Margin, -above - height}, {theme::Margin + width, -above});
    return text;
  };
  _number = &line(theme::Caption(theme::Tone::Violet, 46), 18, 56, 520);
  theme::Lettering name = theme::Title(96).Wrapped();
  name.style.lineSpacing = 0.84f;
  name.style.leastScale = 0.5f;
  _name = &line(name, 72, 206, 470);
  // Takes the same height as the name, from 72 to 278, which works because Customize shows only
  // one of them.
  _logo = &Pin(theme::CreateIcon(Content(), ""), {0, 1}, kLogoPlace, kLogo);

  RectTransform& foot = RectTransform::Create("Foot", &Content());
  foot.SetAnchors({0, 1}, {1, 1});
  // Ends at 384, which leaves a gap of 20 above the tabs at 404.
  foot.SetOffsets({theme::Margin, -384}, {-theme::Margin, -286});
  foot.GetObject().Add<Row>(StackStyle{.spacing = 20, .align = 0});
  Image& time = theme::CreatePanel(foot, {330, 68}, theme::Chip);
  time.takesTouches = false;
  MirrorForLanguage(time);
  time.GetObject().Add<Row>(StackStyle{.spacing = 10, .padding = Padding::Sides(16, 0)});
  _clock = &AnimatedClock::Create(time.GetTransform(), 48);
  _endsText = &theme::CreateText(time, "", theme::Strong(Color::White, 36));
  _timeText = &theme::CreateText(time, "", theme::Strong(Color::White, 36));
  Localizer::ApplyLocalization(_endsText.Get(), "ends_in");
  _time = &time.GetRect();
  _buyProPass = &CreateTextButton(foot, "BuyProPass", "pro_pass_button", theme::ButtonStyle::Orange);
  theme::RectOf(*_buyProPass).SetHints({.preferred = {300, 88}});
  theme::CaptionOf(*_buyProPass).SetSize(44);
  _buyProPass->Clicked.Add<&BattlePassView::BuyProPassClicked>(this);
}

void BattlePassView::BuildTabs() {
  RectTransform& tabs = Span(RectTransform::Create("Tabs", &Content()), kTabs, BattlePassTabCellView::Height);
  _tabs = &BattlePassTabView::Create(tabs);
  _page = &RectTransform::Create("Page", &Content());
  // Begins below the tabs, the strip and the edge: 404 + 108 + 128 + 6 = 646.
  _page->Fill(0, 0, 0, kPage);
  _pageGround = &theme::CreatePanel(*_page, {}, Surface());
  _pageGround->GetRect().Fill();
  _strip = &theme::CreatePanel(Content(), {}, Surface());
  Span(_strip->GetRect(), kStrip, kStripHeight);
  _edge = &theme::CreatePanel(Content(), {}, Surface());
  Span(_edge->GetRect(), kStrip + kStripHeight, kEdge);
  _progressBar = &BattlePassProgressBarView::Create(*_strip, BattlePassProgressBarView::Layout::Pass);
}

void BattlePassView::Customize(const SeasonAssets& look) {
  const SeasonAssets::MainCustomizationData& main = look.MainCustomization;
  const core::Gradient& tabs = main.TabActiveGradient;
  Ground().surface = Surface(Fill::Of(look.Background.Gradient));
  // The logo in MainCustomization goes before the look's general one.
  const std::string& logo = main.Logo.empty() ? look.Logo : main.Logo;
  for (const auto& [image, name] :
       {std::pair(_picture, look.Background.Sprite), {_characterImage, look.Character}, {_logo, logo}}) {
    // An empty name hides its image, so a look can leave out any of the three.
    image->GetObject().SetActive(!name.empty());
    image->sprite = Sprites::Find(name);
  }
  _picture->preserveAspect = look.Background.PreserveAspectRatio;
  const Fill bar = Fill::Of(look.Background.LeftBarGradient);
  _leftBar->GetObject().SetActive(!bar.IsClear());
  _leftBar->surface = Surface(bar);
  main.BackgroundOverride.ApplyToBackground(_picture->GetRect());
  main.CharacterOverride.Apply(_characterImage->GetRect(), kCharacterPlace, kCharacter);
  main.LogoOverride.Apply(_logo->GetRect(), kLogoPlace, kLogo);
  _character->GetObject().SetActive(look.Character.empty());
  _tabs->Customize(look);
  // Together with the tabs' Customize, this splits one gradient between tab and strip, so both
  // have to cut it at the same share.
  _strip->surface = Surface({tabs.Evaluate(SeasonAssets::kTabShare), tabs.Evaluate(1)});
  _edge->surface = Surface(main.TabBorderColor);
  _progressBar->SetLine(look.Line());
  _pageGround->surface = Surface(main.UnlockedBackgroundColor);

  for (Text* words : {_number.Get(), _name.Get()})
    words->look.outlineColor = words->look.shadowColor = look.Line();
  _number->look.fill = look.TextColors.TitleRewardTrackTextColor;
  _number->GetObject().SetActive(main.ShowSeasonNumber);
  // Tests the logo chosen above, so a logo from either source hides the name.
  _name->GetObject().SetActive(logo.empty());
  _endsText->color = _timeText->color = look.TextColors.ClockColor;
  _clock->SetColor(look.TextColors.ClockColor);
}

void BattlePassView::SetupCharacter(const assets::Look& look) { _character->Setup(look); }

void BattlePassView::SetSeason(int32_t number, std::string_view nameKey) {
  Localizer::ApplyLocalization(_number.Get(), ToUpper(Localizer::Localize("season_number", {number})));
  Localizer::ApplyLocalization(_name.Get(), ToUpper(Localizer::Localize(nameKey)));
}

void BattlePassView::SetupSkip(bool hasRewards) {
  // The first call swaps the header's buttons for the skip button. Later calls only change its
  // text, so the click is connected once.
  if (!_skip) {
    HeaderButtons().GetObject().SetActive(false);
    _skip = &CreateTextButton(Content(), "Skip", "");
    Pin(*_skip, {0, 1}, {theme::Margin + 130, 72}, {260, theme::LeastTouch});
    _skip->Clicked.Add<&BattlePassView::SkipClicked>(this);
  }
  Localizer::ApplyLocalization(&theme::CaptionOf(*_skip),
                               hasRewards ? "replay_skip_button" : "end_match_continue");
}

void BattlePassView::SetupBuyButton(bool isShown, bool isAvailable) {
  _buyProPass->GetObject().SetActive(isShown);
  // Here isAvailable only picks the style; the click stays connected in grey too.
  theme::Dress(*_buyProPass, isAvailable ? theme::ButtonStyle::Orange : theme::ButtonStyle::Grey);
}

// Once the time has run out, the clock never shows again.
void BattlePassView::SetRemainingTime(int64_t seconds) {
  // The text's own active flag tells whether the end has been shown. The first call with 0 or less
  // changes the label and hides time and clock, and later ones do nothing. A positive number after
  // that only writes to the hidden text.
  if (seconds > 0) {
    _timeText->SetText(MetagameUtil::PrettyStringFromSeconds(seconds));
  } else if (_timeText->GetObject().IsActiveSelf()) {
    Localizer::ApplyLocalization(_endsText.Get(), "season_ended");
    _timeText->GetObject().SetActive(false);
    _clock->GetObject().SetActive(false);
  }
}

void BattlePassView::TransitionEnter() { _transitionEnter->Play(); }

}  // namespace ui
