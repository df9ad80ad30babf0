#pragma once

#include "ui/screens/common/event_widget.h"
#include "ui/screens/mainhub/home/home_part.h"

namespace ui {

// How an event stands that tickets open.
struct TicketEvent {
  bool IsAvailable = false, HasTickets = false, IsOnFinal24Hours = false;
  int64_t SecondsToEnd = 0;
};

class TicketEventWidgetViewController final : public WidgetViewController {
 public:
  struct Kind {
    const char *Name, *TitleKey, *Icon;
    TicketEvent (*Read)(const HubContext& hub);
  };
  TicketEventWidgetViewController(const HubRef& hub, core::Transform& parent, const Kind& kind);

  void Refresh();  // only what has changed

 protected:
  bool IsEventVisible() const override;
  WidgetState GetEventState() const override;
  int64_t SecondsToEnd() const override;
  void OnClick() override;

 private:
  const HubRef _hub;
  const Kind& _kind;
  std::optional<WidgetState> _shown;
  bool _hasShown = false;
};

// The academy, or else the barrels, where free rewards stand whenever there are some. It leads to the events.
class EventTile final : public HomePart {
 public:
  EventTile(const HubRef& hub, MainMenuView& home);
  void Present() override;
  void Update() override;

 private:
  std::vector<std::shared_ptr<TicketEventWidgetViewController>> _tiles;
};

}  // namespace ui
