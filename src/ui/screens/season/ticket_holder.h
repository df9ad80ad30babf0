#pragma once

#include "assets/factories/sprite_promise_image_wrapper.h"
#include "ui/theme/widgets.h"

namespace ui {

class CurrencyAnimationBehaviour;

// How many tickets of a kind the player has. It waits beyond the screen's edge.
class TicketHolderWidget : public core::Behaviour {
 public:
  static TicketHolderWidget& Create(theme::Parent parent, int32_t place);  // from above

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

// Shows where tickets go: a counter slides in, they fly to it, and it leaves. Each kind has its own.
class TicketHolderView : public core::Behaviour {
 public:
  static TicketHolderView& Create(float depth);  // on a canvas of its own

  // From so many, so many more.
  void RunAnimation(int32_t quantity, int32_t delta, core::Vector2 origin,
                    const assets::SpritePromise& sprite);

 protected:
  void OnDestroy() override;

 private:
  TicketHolderWidget& GetOrCreateNextAvailableWidget();
  void Fly(TicketHolderWidget& widget, int32_t quantity, int32_t delta, core::Vector2 origin);

  std::vector<core::Ref<TicketHolderWidget>> _widgets;
  std::vector<core::Ref<CurrencyAnimationBehaviour>> _animators;
};

}  // namespace ui
