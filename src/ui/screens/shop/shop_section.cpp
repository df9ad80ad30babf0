/*
 * Runs one row of the shop's list, whose content may arrive long after the row is first shown.
 * ShowIn prepares the row, starts Build if there is no content yet and shows a loading circle
 * meanwhile; Take stores the finished content, and Place moves its view into the row and presents
 * it. Either ShowIn or Take can come last, so both lead to Place, which tolerates repeated calls.
 */
#include "ui/screens/shop/shop_section.h"

#include "engine/core/scene_object.h"
#include "ui/kit/list_area.h"
#include "ui/kit/loading_circle.h"
#include "ui/screens/shop/shop.h"

namespace ui {

ShopSection::ShopSection(std::string name, ShopViewController& shop, ShopSectionPlan plan)
    : _name(std::move(name)), _shop(&shop), _plan(std::move(plan)) {
  // Without a planned height the content has to exist before Height can measure it, so it is
  // created now rather than on first sight.
  if (!_plan.Height) Build().Forget();
}

ShopSection::~ShopSection() {
  Dismiss();
  if (_content) _content->Screen().Destroy();
  for (const auto& cell : {_original, _row})
    if (cell) cell->GetObject().Destroy();
}

// If creating the content fails, the next visit tries again.
core::Task<> ShopSection::Build() {
  // ShowIn calls this whenever content is missing, so a creation that is still running must not be
  // started twice.
  if (_content || _isBuilding) co_return;
  _isBuilding = true;
  const core::Task<ShopSectionPlan::Content> creating = _plan.Create();
  // Waits for the end without rethrowing a failure, so the flag below is reset either way and a
  // later visit can try again.
  co_await creating.Ended();
  _isBuilding = false;
  if (!creating.HasSucceeded()) co_return creating.Forget();
  Take(creating.Get());
}

void ShopSection::Take(ShopSectionPlan::Content content) {
  _content = std::move(content);
  _shop->AdoptChild(_content->Screen());
  // If the row was dismissed during loading, the content waits for the next ShowIn.
  if (_isShown) Place();
}

float ShopSection::Height() {
  // Content of unknown height counts as 0 until it is there. With a planned height of 400, a
  // titled section takes the header's height + 48 + 400, and an untitled one 400.
  float height = _plan.Height.value_or(0);
  if (!_plan.Height && _content)
    height = RectTransform::Of(&_content->Screen().View()->GetTransform())->Size().y;
  return _plan.Heading.Title.Text.empty() ? height : ShopSectionHeader::Height + Spacing + height;
}

void ShopSection::Update(ShopSectionPlan plan) {
  _plan = std::move(plan);
  if (_header) _header->Setup(_plan.Heading);
  if (_content) _content->UpdateCells();
}

ListCell& ShopSection::ShowIn(RecyclingList& list, float scale) {
  if (!_original) _original = &CreateListCell(list, _name);
  ListCell& row = list.Take(*_original);
  if (!_row) {
    _row = &row;
    _body = &RectTransform::Create("Body", &row.GetTransform());
    _body->SetAnchors({0.5f, 1}, {0.5f, 1});
    // The pivot at the top centre makes the body scale downwards from the row's upper edge.
    _body->SetPivot({0.5f, 1});
    _body->SetOffset({});
    if (!_plan.Heading.Title.Text.empty()) {
      _header = &ShopSectionHeader::Create(*_body);
      theme::Pin(*_header, {0.5f, 1}, {0, -ShopSectionHeader::Height / 2},
                 {Width, ShopSectionHeader::Height});
      _header->Ended.Add<&ShopSection::Ended>(this);
      _header->Setup(_plan.Heading);
    }
  }
  // Set on each call, because the height may have changed since the last one.
  _body->SetSize({Width, Height()});
  _body->SetLocalScale({scale, scale, 1});
  _isShown = true;
  if (!_content) Build().Forget();
  // Build may finish at once if the plan's content is ready made. Take has then placed it already,
  // and this call changes nothing.
  if (_content) Place();
  if (!_content && !_loading) {
    _loading = &LoadingCircle::Create(*_body);
    theme::RectOf(*_loading).SetOffset({0, -(ShopSectionHeader::Height + Spacing) / 2});
  }
  return row;
}

void ShopSection::Place() {
  if (_loading) _loading->GetObject().Destroy();
  View& view = *_content->Screen().View();
  if (view.GetTransform().Parent() != _body.Get()) {
    view.AddAsSubview(_shop->View(), RelativeViewPlacement::SameLevel, 0);
    RectTransform& rect = *RectTransform::Of(&view.GetTransform());
    // Read before the view moves and restored at the end, since a new parent and new anchors can
    // alter the size.
    const core::Vector2 size = rect.Size();
    rect.SetParent(_body.Get(), false);
    rect.SetAnchors({0.5f, 0}, {0.5f, 0});
    rect.SetPivot({0.5f, 0});
    rect.SetOffset({});
    rect.SetSize(size);
  }
  // Presents once until Dismiss resets the flag, so a row that scrolls back into sight doesn't
  // start its screen again.
  if (std::exchange(_isPresenting, true)) return;
  _content->Screen().PresentImplementation();
  _content->TransitionEnter();
}

void ShopSection::Dismiss() {
  _isShown = false;
  // The flag is set only in Place, which needs content, so `_content` can't be null here.
  if (std::exchange(_isPresenting, false)) _content->Screen().DismissImplementation(true);
}

}  // namespace ui
