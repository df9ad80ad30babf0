/*
 * Runs a chain of steps, each started by the end of the one before: a counter slides in, tickets
 * fly to it while its number rises, and after a pause it slides out and becomes free. RunAnimation
 * starts a chain at once, beside others if need be. RunAfterOthers queues its tickets, and the end
 * of a chain starts the next in the queue once no counter is occupied.
 */
#include "ui/screens/season/ticket_holder.h"

#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "ui/kit/currency_animation_behaviour.h"

namespace ui {

namespace {
constexpr core::Vector2 kSize{270, 104};
// x is measured from the parent's right edge: a hidden counter is at 270 / 2 = 135, a shown one at
// 135 - 260 = -125. Places lie 130 apart, so place 2 is at y = -1160.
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
  // y is read once, so the slide keeps the counter at its own height.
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
  // Reuses the uppermost free counter; if all are occupied, the new one takes the next place down.
  for (const auto& widget : _widgets)
    if (!widget->Occupied) return *widget;
  return *_widgets.emplace_back(&TicketHolderWidget::Create(*this, int32_t(_widgets.size())));
}

void TicketHolderView::RunAnimation(const Tickets& tickets) {
  TicketHolderWidget& widget = GetOrCreateNextAvailableWidget();
  widget.Occupied = true;
  widget.GetObject().SetActive(true);
  widget.SetSprite(tickets.Sprite);
  widget.SetTicketAmount(tickets.Quantity);
  // The callback holds its own copy of tickets, as the caller's may be gone when the slide ends,
  // like next in RunNextAnimation.
  widget.Move(true, 0, [=, this, &widget] { Fly(widget, tickets); });
}

void TicketHolderView::RunAfterOthers(const Tickets& tickets) {
  _waiting.push_back(tickets);
  RunNextAnimation();
}

void TicketHolderView::RunNextAnimation() {
  if (_waiting.empty() || std::ranges::any_of(_widgets, [](const auto& widget) { return widget->Occupied; }))
    return;
  const Tickets next = std::move(_waiting.front());
  _waiting.pop_front();
  RunAnimation(next);
}

void TicketHolderView::Fly(TicketHolderWidget& widget, const Tickets& tickets) {
  auto& burst = CurrencyAnimationBehaviour::Create(GetObject().Get<Canvas>()->depth + 0.5f);
  std::erase_if(_animators, [](const auto& ended) { return !ended; });
  _animators.emplace_back(&burst);
  burst.SetupWithTargetTransform(tickets.Delta, tickets.Origin, widget.TicketPosition(),
                                 [&widget, shown = tickets.Quantity](int32_t share, core::Vector2) mutable {
                                   // Starts from the former number, so with 5 tickets, shares of 2
                                   // and 1 show x7 and then x8.
                                   widget.SetTicketAmount(shown += share);
                                 });
  burst.SetCompletionCallback([this, &burst, &widget] {
    burst.GetObject().Destroy();
    widget.Move(false, kHideDelay, [this, &widget] {
      // The counter has to be free before RunNextAnimation, which returns while one is occupied.
      widget.Occupied = false;
      widget.GetObject().SetActive(false);
      RunNextAnimation();
    });
  });
  burst.RunTicket({}, tickets.Ticket3D);
}

// Bursts still flying are destroyed too, since their callbacks refer to this view and its
// counters.
void TicketHolderView::OnDestroy() {
  for (const auto& tickets : _animators)
    if (tickets) tickets->GetObject().Destroy();
}

}  // namespace ui
