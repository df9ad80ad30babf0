#pragma once

#include "ui/screens/common/event_widget.h"
#include "ui/screens/mainhub/home/home_part.h"

namespace ui {

// The state of an event that players enter with tickets.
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

  void Refresh();  // each frame: shows the time left, and whatever else has changed
  bool IsShown() const { return _shown.has_value(); }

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

// Leads to an article that operators want players to read.
class WhatsNewNotificationButtonViewController final : public WidgetViewController {
 public:
  WhatsNewNotificationButtonViewController(const HubRef& hub, core::Transform& parent);
  void Refresh(bool hasRoom);

 protected:
  bool IsEventVisible() const override;
  WidgetState GetEventState() const override { return WidgetState::None; }
  int64_t SecondsToEnd() const override { return 0; }  // it stays as long as operators want
  void OnClick() override;
  void Present() override;

 private:
  const HubRef _hub;
  bool _hasRoom = false, _isShown = false;
};

// A tile that leads to the events' tab while the academy or, failing that, Pop-a-Barrel is open. Otherwise
// the tile may lead to news. Free rewards take its place whenever there are any.
class EventTile final : public HomePart {
 public:
  EventTile(const HubRef& hub, MainMenuView& home);
  void Present() override;
  void Update() override;

 private:
  std::vector<std::shared_ptr<TicketEventWidgetViewController>> _tiles;
  std::shared_ptr<WhatsNewNotificationButtonViewController> _whatsNew;
};

}  // namespace ui
