#include "ui/screens/season/ticket_holder.h"

#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "ui/kit/currency_animation_behaviour.h"

namespace ui {

namespace {
constexpr core::Vector2 kSize{270, 104};
constexpr float kShownOffset = -260, kTop = 900, kDistance = 130;
constexpr float kDuration = 0.5f, kHideDelay = 0.75f;
}  // namespace

TicketHolderWidget& TicketHolderWidget::Create(theme::Parent parent, int32_t place) {
  Image& panel = theme::CreatePanel(parent, {}, Surface(theme::Night.WithAlpha(0.85f), 52).Border(4));
  panel.GetObject().name = "Counter";
  panel.takesTouches = false;
  theme::Pin(panel, {1, 1}, {kSize.x / 2, -kTop - kDistance * float(place)}, kSize);
  auto& widget = panel.GetObject().Add<TicketHolderWidget>();
  widget._ticketIcon = &theme::Pin(theme::CreateIcon(panel, "ticket"), {0, 0.5f}, {66, 0}, {84, 84});
  widget._wrapper.emplace(*widget._ticketIcon);
  theme::Lettering amount = theme::Strong(core::Color::White, 46);
  widget._amountLabel = &theme::CreateText(panel, "", amount.At(Align::Left));
  widget._amountLabel->GetRect().Fill(124, 0, 20, 0);
  panel.GetObject().SetActive(false);
  return widget;
}

void TicketHolderWidget::SetTicketAmount(int32_t amount) {
  _amountLabel->SetText("x" + std::to_string(amount));
}

void TicketHolderWidget::Move(bool isShown, float delay, std::function<void()> completed) {
  RectTransform& rect = theme::RectOf(*this);
  const float y = rect.Offset().y, to = kSize.x / 2 + (isShown ? kShownOffset : 0);
  core::TweenTo<float>(
      *this, [&rect] { return rect.Offset().x; },
      [&rect, y](float x) {
        rect.SetOffset({x, y});
      },
      to, kDuration)
      .Delayed(delay)
      .OnEnd(std::move(completed));
}

TicketHolderView& TicketHolderView::Create(float depth) {
  return Canvas::Create("TicketHolderView", depth).GetObject().Add<TicketHolderView>();
}

TicketHolderWidget& TicketHolderView::GetOrCreateNextAvailableWidget() {
  for (const auto& widget : _widgets)
    if (!widget->Occupied) return *widget;
  return *_widgets.emplace_back(&TicketHolderWidget::Create(*this, int32_t(_widgets.size())));
}

void TicketHolderView::RunAnimation(int32_t quantity, int32_t delta, core::Vector2 origin,
                                    const assets::SpritePromise& sprite) {
  TicketHolderWidget& widget = GetOrCreateNextAvailableWidget();
  widget.Occupied = true;
  widget.GetObject().SetActive(true);
  widget.SetSprite(sprite);
  widget.SetTicketAmount(quantity);
  widget.Move(true, 0, [=, this, &widget] { Fly(widget, quantity, delta, origin); });
}

void TicketHolderView::Fly(TicketHolderWidget& widget, int32_t quantity, int32_t delta,
                           core::Vector2 origin) {
  auto& tickets = CurrencyAnimationBehaviour::Create(GetObject().Get<Canvas>()->depth + 0.5f);
  std::erase_if(_animators, [](const auto& ended) { return !ended; });
  _animators.emplace_back(&tickets);
  tickets.SetupWithTargetTransform(delta, origin, widget.TicketPosition(),
                                   [&widget, shown = quantity](int32_t share, core::Vector2) mutable {
                                     widget.SetTicketAmount(shown += share);
                                   });
  tickets.SetCompletionCallback([&tickets, &widget] {
    tickets.GetObject().Destroy();
    widget.Move(false, kHideDelay, [&widget] {
      widget.Occupied = false;
      widget.GetObject().SetActive(false);
    });
  });
  tickets.RunTicket({});
}

void TicketHolderView::OnDestroy() {
  for (const auto& tickets : _animators)
    if (tickets) tickets->GetObject().Destroy();
}

}  // namespace ui
