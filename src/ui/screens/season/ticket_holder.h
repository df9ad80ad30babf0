#pragma once

#include "assets/factories/sprite_promise_image_wrapper.h"
#include "ui/theme/widgets.h"

namespace ui {

class CurrencyAnimationBehaviour;

// Counts the player's tickets of one kind. Waits outside of the screen until it is needed.
class TicketHolderWidget : public core::Behaviour {
 public:
  static TicketHolderWidget& Create(theme::Parent parent, int32_t place);  // place 0 is the uppermost one

  void SetTicketAmount(int32_t amount);
  void SetSprite(const assets::SpritePromise& sprite) { _wrapper->SetSprite(sprite); }
  void Move(bool isShown, float delay, std::function<void()> completed);
  core::Transform& TicketPosition() const { return _ticketIcon->GetTransform(); }

  bool Occupied = false;

 private:
  core::Ref<Image> _ticketIcon;
  core::Ref<Text> _amountLabel;
  std::optional<assets::SpritePromiseImageWrapper> _wrapper;
};

// Shows where tickets go: their counter slides in, they fly to it, and it leaves. Each kind of ticket has its
// own counter.
class TicketHolderView : public core::Behaviour {
 public:
  static TicketHolderView& Create(float depth);  // creates a canvas of its own

  struct Tickets {
    int32_t Quantity = 0, Delta = 0;  // the former number, and how many are added
    core::Vector2 Origin;
    assets::SpritePromise Sprite;
    std::string Ticket3D;  // picture of a ticket that spins as it flies; empty: plain tickets fly
  };
  void RunAnimation(const Tickets& tickets);
  void RunAfterOthers(const Tickets& tickets);  // waits until all other tickets have landed

 protected:
  void OnDestroy() override;

 private:
  TicketHolderWidget& GetOrCreateNextAvailableWidget();
  void Fly(TicketHolderWidget& widget, const Tickets& tickets);
  void RunNextAnimation();  // no-op while tickets are flying

  std::vector<core::Ref<TicketHolderWidget>> _widgets;
  std::vector<core::Ref<CurrencyAnimationBehaviour>> _animators;
  std::deque<Tickets> _waiting;
};

}  // namespace ui
