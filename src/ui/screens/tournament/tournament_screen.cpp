/*
 * Lays out the frame that tournament screens share: a background, a header at the top, a panel
 * below it and a foot for buttons. Build makes the tree once, and Arrange then divides the height
 * again each time the room changes size. Derived views fill the frame through the panel and foot
 * helpers.
 */
#include "ui/screens/tournament/tournament_screen.h"

#include "foundation/client/safe_area.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/fx/fx_action_player.h"
#include "ui/kit/fx/fx_effects.h"

namespace ui {

static const core::Color kPanel = theme::Rgb(0x0E337F);

void TournamentScreenView::Build() {
  theme::CreateBackground(*this);
  RectTransform& free = RectTransform::Create("Free", &GetTransform());
  // The background hangs on the view itself and the rest on this child, so only the content keeps
  // to the safe area at top and bottom.
  free.Fill();
  auto& safe = free.GetObject().Add<foundation::SafeArea>();
  safe.top.enabled = safe.bottom.enabled = true;
  _room = &RectTransform::Create("Room", &free);
  _room->Fill();

  _headerPlace = &RectTransform::Create("Header", _room.Get());
  _headerPlace->SetAnchors({0, 1}, {1, 1});
  _header = &TournamentHeaderView::Create(*_headerPlace, TournamentPlace::TournamentEntry);
  RectTransform& page = theme::CreatePageRoom(*_room);
  Image& panel = theme::CreatePanel(page, {}, Surface(kPanel, 44).Shadow(8, 8));
  panel.GetObject().name = "Panel";
  _panel = &panel.GetRect();
  _foot = &RectTransform::Create("Foot", &page);
  _foot->SetAnchors({0, 0}, {1, 0});
  _foot->SetOffsets({0, 0}, {0, FootHeight});

  auto& help = theme::CreateIconButton<AnimatedButton>(free, "question");
  help.GetObject().name = "Rules";
  theme::Pin(help, {0, 1}, {232, -128}, {theme::LeastTouch, theme::LeastTouch});  // beside the back button
  help.Clicked.Add<&TournamentScreenView::RulesClicked>(this);

  _transitionEnter = &GetObject().Add<FxActionPlayer>();
  _transitionEnter->AddAction({std::make_shared<FxAlphaEffect>(), &GetObject(), 0.25});
  _room->Resized.Add<&TournamentScreenView::Arrange>(this);
  // Called directly as well, so the header and panel have their places before any resize.
  Arrange();
}

void TournamentScreenView::Arrange() {
  constexpr float panel = 1240, gap = 16;
  // The panel gets 1240 units before the header grows beyond its least height. A room of 2200
  // gives 2200 - 280 - 1240 - 16 = 664 for the header. A room of 2000 would give 464, which is
  // raised to 584, and the panel takes the loss.
  const float header = std::clamp(_room->Size().y - FootHeight - panel - gap,
                                  TournamentHeaderView::LeastHeight, TournamentHeaderView::Height);
  _headerPlace->SetOffsets({0, -header}, {0, 0});
  _panel->Fill(theme::Margin, FootHeight, theme::Margin, header + gap);
}

Image& TournamentScreenView::AddPanelHead(float height) {
  Image& head = theme::CreatePanel(*_panel, {}, theme::PanelHeader);
  head.GetObject().name = "Head";
  // The strip is decoration and must not catch touches.
  head.takesTouches = false;
  head.GetRect().SetAnchors({0, 1}, {1, 1});
  head.GetRect().SetOffsets({0, -height}, {0, 0});
  return head;
}

RectTransform& TournamentScreenView::AddPanelRoom(std::string name, float below) {
  RectTransform& room = RectTransform::Create(std::move(name), _panel.Get());
  room.Fill(theme::Gap, 14, theme::Gap, below);
  return room;
}

void TournamentScreenView::TransitionEnter(std::function<void()> then) {
  _transitionEnter->Play(0, std::move(then));
}

}  // namespace ui
