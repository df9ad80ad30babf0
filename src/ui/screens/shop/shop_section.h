#pragma once

#include "engine/core/task.h"
#include "engine/ui/recycling_list.h"
#include "metagame/model/shop/offer.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/shop/section_header.h"

namespace ui {

class LoadingCircle;
class ShopViewController;

// The screen that a section shows.
class IShopSectionViewController {
 public:
  virtual ~IShopSectionViewController() = default;
  virtual ViewController& Screen() = 0;  // its view is a RegularView
  // The stock, or what the player has, isn't what it was. Records that it was made with may be old by now: it looks up
  // in the caches what it shows.
  virtual void UpdateCells() = 0;
  virtual void TransitionEnter() {}  // as it comes into sight for the first time
};

// Their base.
template <std::derived_from<RegularView> T>
class ShopSectionViewController : public ViewControllerImplementation<T>, public IShopSectionViewController {
 public:
  using ViewControllerImplementation<T>::ViewControllerImplementation;
  ViewController& Screen() final { return *this; }
};

// A section as it should stand in the shop now.
struct ShopSectionPlan {
  using Content = std::shared_ptr<IShopSectionViewController>;

  std::string Key;  // of what it shows. With another one that is made anew
  metagame::ShopTabType Tab = metagame::ShopTabType::Default;
  ShopHeading Heading;
  // Of its content, in units of a shop that is Width wide. None: that is made at once, and says it itself.
  std::optional<float> Height;
  std::function<core::Task<Content>()> Create;  // when it comes into sight

  static core::Task<Content> Made(Content content) { return core::Task<Content>::Completed(std::move(content)); }
};

using ShopSectionPlans = std::vector<ShopSectionPlan>;

// A row of the shop's list: a header, and a screen below it. Both are made once and stay, also while they can't be
// seen.
class ShopSection : public core::Object {
 public:
  static constexpr float Width = 1013, Spacing = 48;

  ShopSection(std::string name, ShopViewController& shop, ShopSectionPlan plan);
  ~ShopSection() override;

  core::Event<> Ended;  // its time

  const ShopSectionPlan& Plan() const { return _plan; }
  const IShopSectionViewController* Content() const { return _content.get(); }
  float Height();
  void Update(ShopSectionPlan plan);  // with the same key

  ListCell& ShowIn(RecyclingList& list, float scale);
  void Dismiss();  // until it is shown again

 private:
  core::Task<> Build();
  void Take(ShopSectionPlan::Content content);
  void Place();

  const std::string _name;
  const core::Ref<ShopViewController> _shop;
  ShopSectionPlan _plan;
  ShopSectionPlan::Content _content;
  bool _isBuilding = false, _isShown = false, _isPresenting = false;
  core::Ref<ListCell> _original, _row;  // each section has its own, with all that it shows inside
  core::Ref<RectTransform> _body;
  core::Ref<ShopSectionHeader> _header;
  core::Ref<LoadingCircle> _loading;
};

}  // namespace ui
