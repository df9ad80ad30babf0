/*
 * Lays the buttons, the season countdown and the two tabs over the trophy road, and turns taps
 * into events for the owner. Create makes the buttons and the countdown, and Setup adapts them to
 * the road on show. SetupTabs is needed only where there are tabs; it leaves them without their
 * selection colours, so Setup or SetGrandTourTone has to follow. Both of these end in ShowTabs,
 * which paints the tabs from the selected index and the stored tones.
 */
#include "ui/screens/trophyroad/front_content.h"

#include "foundation/client/safe_area.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/trophyroad/season_countdown.h"

namespace ui {

using theme::ButtonStyle;

TrophyRoadFrontContent& TrophyRoadFrontContent::Create(core::Transform& view) {
  RectTransform& free = RectTransform::Create("FrontContent", &view);
  free.Fill();
  auto& safe = free.GetObject().Add<foundation::SafeArea>();
  for (foundation::SafeAreaSide* side : {&safe.top, &safe.bottom}) side->enabled = true;
  auto& content = free.GetObject().Add<TrophyRoadFrontContent>();
  content.AddButton("Close", "cross", -88, ButtonStyle::Red, content.CloseClicked).SoundType =
      ButtonSoundType::Back;
  // The ranking and the leaderboard button share one place. Setup never shows both, as each needs
  // the opposite value of ShowsGrandTour.
  content._rankingButton =
      &content.AddButton("Ranking", "podium", -204, ButtonStyle::Blue, content.RankingClicked);
  content._grandTourLeaderboardButton =
      &content.AddButton("Leaderboard", "podium", -204, ButtonStyle::Blue, content.LeaderboardClicked);
  // The outer Pin replaces the place that AddButton chose, so the 0 passed for x has no effect.
  content._contractTourButton =
      &theme::Pin(content.AddButton("Contract", "back", 0, ButtonStyle::Blue, content.ContractClicked),
                  {0, 1}, {504, -870}, {96, 96});
  Image& time = theme::Pin(theme::CreatePanel(free, {}, theme::Chip), {0.5f, 0}, {0, 230}, {460, 64});
  content._countdownView = &GrandTourSeasonCountdownView::Create(time, 34);
  content.ExpandContractTourButton(false);
  return content;
}

// Pins a button to the top right corner, x units from the edge. Offsets of -88 and -204 are 116
// apart, which leaves a gap of 20 between buttons 96 wide. The callback refers to the event
// itself, so the event must live as long as this content.
AnimatedButton& TrophyRoadFrontContent::AddButton(const char* name, const char* icon, float x,
                                                  const ButtonStyle& style, core::Event<>& clicked) {
  auto& button = theme::CreateIconButton<AnimatedButton>(*this, icon, style);
  button.GetObject().name = name;
  Own(button.Clicked.Add([&clicked] { clicked(); }));
  return theme::Pin(button, {1, 1}, {x, -128}, {96, 96});
}

void TrophyRoadFrontContent::Setup(const Buttons& buttons,
                                   std::optional<metagame::PlayerGrandTourSeason> season) {
  _rankingButton->GetObject().SetActive(!buttons.ShowsGrandTour && buttons.HasRanking);
  _grandTourLeaderboardButton->GetObject().SetActive(buttons.ShowsGrandTour && buttons.HasLeaderboard);
  // Hides the panel around the countdown, not just the text. The season is tested here because the
  // next line moves it away.
  _countdownView->GetTransform().Parent()->GetObject().SetActive(buttons.ShowsGrandTour && season);
  _countdownView->Setup(std::move(season), "ends_in");
  ExpandContractTourButton(false);
  // The flag serves as the index: false is 0, the regular tours, and true is 1, the grand tour.
  _selectedTab = buttons.ShowsGrandTour;
  ShowTabs();
}

// Call this once, as a further call would add new panels over the old ones. The tones given here
// replace one set earlier by SetGrandTourTone.
void TrophyRoadFrontContent::SetupTabs(const Tab& regular, const Tab& grandTour) {
  // Covers the road between the tabs and the edge of screens that have a home bar there.
  constexpr float depth = 300;
  Image& ground = theme::CreatePanel(*this, {}, Surface(theme::Night));
  ground.GetObject().name = "BelowTabs";
  ground.GetRect().SetAnchors({0, 0}, {1, 0});
  ground.GetRect().SetOffsets({0, -depth}, {0, 0});
  for (size_t i = 0; i < _tabs.size(); ++i) {
    const Tab& tab = i == 0 ? regular : grandTour;
    Image& panel = theme::CreatePanel(*this, {}, Surface());
    panel.GetObject().name = i == 0 ? "RegularTours" : "GrandTour";
    panel.GetRect().SetAnchors({0.5f * float(i), 0}, {0.5f * float(i) + 0.5f, 0});
    panel.GetRect().SetOffsets({0, 0}, {0, TabsHeight});
    // Both tabs raise the same event. That is enough because ShowTabs disables the selected tab,
    // so a tap can only mean the other road.
    Own(panel.GetObject().Add<AnimatedButton>().Clicked.Add([this] { SwitchClicked(); }));
    Text& name = theme::CreateText(panel, "", theme::Caption(theme::Tone::Player, 44).Wrapped());
    name.GetRect().Fill(30, 10, 30, 10);
    Localizer::ApplyLocalization(&name, tab.Name);
    Image& news = theme::Pin(theme::CreateBadge(panel, ""), {1, 1}, {-60, -20}, {60, 60});
    _tabs[i] = {&panel, &news, &theme::CreateIcon(panel, "lock", 56), tab.Tone};
    // The lock icon exists on unlocked tabs too, but inactive. ShowTabs reads this state to learn
    // whether the grand tour is locked.
    theme::Pin(*_tabs[i].Lock, {1, 0.5f}, {-56, 0}, {56, 56}).GetObject().SetActive(tab.IsLocked);
  }
}

void TrophyRoadFrontContent::SetGrandTourTone(const theme::Tone& tone) {
  _tabs[1].Tone = tone;
  ShowTabs();
}

// Both tabs have the colours of the selected road. While the grand tour is locked, each tab keeps its own.
void TrophyRoadFrontContent::ShowTabs() {
  // Setup also runs on screens without tabs, where the panels are still null.
  if (!_tabs[0].Panel) return;
  const bool isLocked = _tabs[1].Lock->GetObject().IsActiveSelf();
  for (size_t i = 0; i < _tabs.size(); ++i) {
    const bool isSelected = i == _selectedTab;
    const theme::Tone& tone = _tabs[isLocked ? i : _selectedTab].Tone;
    _tabs[i].Panel->surface =
        isSelected ? Surface(tone.Fill()).Gloss(0.25f).Border(6) : Surface({tone.dark, theme::Night});
    _tabs[i].Panel->GetObject().Get<AnimatedButton>()->SetInteractable(!isSelected);
  }
}

// Shows how many markers each tab has to report and hides the badge at zero. Without tabs it does
// nothing.
void TrophyRoadFrontContent::UpdateAchievedMarkers(int32_t regularMarkersAchieved,
                                                   int32_t grandTourMarkersAchieved) {
  const int32_t counts[] = {regularMarkersAchieved, grandTourMarkersAchieved};
  for (size_t i = 0; i < _tabs.size(); ++i) {
    if (!_tabs[i].News) continue;
    _tabs[i].News->GetObject().SetActive(counts[i] > 0);
    theme::CaptionOf(*_tabs[i].News).SetText(std::to_string(counts[i]));
  }
}

// Setup hides this button again, so a call that shows it has to come afterwards.
void TrophyRoadFrontContent::ExpandContractTourButton(bool expand) {
  _contractTourButton->GetObject().SetActive(expand);
}

}  // namespace ui
