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
  virtual ViewController& Screen() = 0;  // its view must be a RegularView
  // Called when the stock or the player's belongings have changed. Look everything up in the caches: records
  // from the time of creation may be outdated.
  virtual void UpdateCells() = 0;
  virtual void TransitionEnter() {}  // called when the section becomes visible for the first time
};

// Base class of the screens that sections show.
template <std::derived_from<RegularView> T>
class ShopSectionViewController : public ViewControllerImplementation<T>, public IShopSectionViewController {
 public:
  using ViewControllerImplementation<T>::ViewControllerImplementation;
  ViewController& Screen() final { return *this; }
};

// What a section should look like now.
struct ShopSectionPlan {
  using Content = std::shared_ptr<IShopSectionViewController>;

  std::string Key;  // identifies the content; a new key creates it anew
  metagame::ShopTabType Tab = metagame::ShopTabType::Default;
  ShopHeading Heading;
  // The content's height in a shop that is Width wide. If unknown, the content is created at once to measure.
  std::optional<float> Height;
  std::function<core::Task<Content>()> Create;  // called when the section becomes visible

  static core::Task<Content> Made(Content content) {
    return core::Task<Content>::Completed(std::move(content));
  }
};

using ShopSectionPlans = std::vector<ShopSectionPlan>;

// A row in the shop's list: a header with a screen below it. Both are created once and kept.
class ShopSection : public core::Object {
 public:
  static constexpr float Width = 1013, Spacing = 48;

  ShopSection(std::string name, ShopViewController& shop, ShopSectionPlan plan);
  ~ShopSection() override;

  core::Event<> Ended;  // the time has run out

  const ShopSectionPlan& Plan() const { return _plan; }
  const IShopSectionViewController* Content() const { return _content.get(); }
  float Height();
  void Update(ShopSectionPlan plan);  // `plan` must have the same key

  ListCell& ShowIn(RecyclingList& list, float scale);
  void Dismiss();  // stops the section's screen until ShowIn is called again

 private:
  core::Task<> Build();
  void Take(ShopSectionPlan::Content content);
  void Place();

  const std::string _name;
  const core::Ref<ShopViewController> _shop;
  ShopSectionPlan _plan;
  ShopSectionPlan::Content _content;
  bool _isBuilding = false, _isShown = false, _isPresenting = false;
  core::Ref<ListCell> _original, _row;  // not shared between sections: the row holds this section's views
  core::Ref<RectTransform> _body;
  core::Ref<ShopSectionHeader> _header;
  core::Ref<LoadingCircle> _loading;
};

}  // namespace ui
