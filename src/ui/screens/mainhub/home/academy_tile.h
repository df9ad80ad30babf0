#pragma once

#include "ui/screens/common/event_widget.h"
#include "ui/screens/mainhub/home/home_part.h"

namespace ui {

class GachaAcademyWidgetViewController final : public WidgetViewController {
 public:
  GachaAcademyWidgetViewController(const HubRef& hub, core::Transform& parent);

  void Refresh();  // only what has changed

 protected:
  bool IsEventVisible() const override;
  WidgetState GetEventState() const override;
  int64_t SecondsToEnd() const override;
  void OnClick() override;

 private:
  const HubRef _hub;
  std::optional<WidgetState> _shown;
  bool _hasShown = false;
};

// The academy's tile, where free rewards stand whenever there are some.
class AcademyTile final : public HomePart {
 public:
  AcademyTile(const HubRef& hub, MainMenuView& home);
  void Present() override;
  void Update() override { _tile->Refresh(); }

 private:
  const std::shared_ptr<GachaAcademyWidgetViewController> _tile;
};

}  // namespace ui
