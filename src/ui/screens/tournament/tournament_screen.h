#pragma once

#include "ui/framework/view.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/screens/tournament/tournament_header.h"

namespace ui {

class AnimatedButton;
class FxActionPlayer;

// What a tournament's screens share, within the hub's tab: the header, a panel below it, and room at the
// bottom for the main button. On low screens the header shrinks first, then the panel.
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
  // Adds a coloured strip at the panel's upper end.
  Image& AddPanelHead(float height);
  // Adds room for a list or a page to the panel. It begins `below` units under the panel's upper edge.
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
