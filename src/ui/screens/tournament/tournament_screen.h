#pragma once

#include "ui/framework/view.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/screens/tournament/tournament_header.h"

namespace ui {

class AnimatedButton;
class FxActionPlayer;

// What the screens of a tournament share, within the hub's tab: its header, a panel below, and under that room for the
// one button that matters. On low screens the header gives way first, then the panel.
class TournamentScreenView : public RegularView {
 public:
  core::Event<> RulesClicked;
  core::Event<> Updated;  // every frame

  TournamentHeaderView& Header() const { return *_header; }
  void TransitionEnter(std::function<void()> then);

 protected:
  template <std::derived_from<TournamentScreenView> T>
  static T& Create(std::string name) {
    RectTransform& whole = RectTransform::Create(std::move(name), nullptr);
    whole.Fill();
    T& view = whole.GetObject().template Add<T>();
    view.Build();
    return view;
  }

  static constexpr float FootHeight = 280;
  RectTransform& Panel() const { return *_panel; }
  RectTransform& Foot() const { return *_foot; }
  // The panel's upper end, in colour.
  Image& AddPanelHead(float height);
  // A list or a page, below so much of the panel.
  RectTransform& AddPanelRoom(std::string name, float below);

  void Update() override { Updated(); }

 private:
  void Build();
  void Arrange();

  core::Ref<RectTransform> _room, _headerPlace, _panel, _foot;
  core::Ref<TournamentHeaderView> _header;
  core::Ref<FxActionPlayer> _transitionEnter;
};

}  // namespace ui
