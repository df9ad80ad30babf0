#pragma once

#include "engine/core/enumeration.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/collection_view.h"
#include "ui/kit/popup/popup.h"

namespace ui {

// A cell in the list of a ListSelectPopupView. The list reuses cells for other elements.
class ListSelectPopupViewCell : public AnimatedButton {
 public:
  CLONEABLE(ListSelectPopupViewCell)
  core::Event<int> Selected;  // the element's index
  int ElementIndex = 0;

 protected:
  void Awake() override { Clicked.Add<&ListSelectPopupViewCell::Select>(this); }

 private:
  void Select() { Selected.Raise(ElementIndex); }
};

// The part of ListSelectPopupView that doesn't depend on the elements' type.
class ListSelectPopupList : public PopupView, public ICollectionViewDelegate {
 public:
  // Both can be set only in the subclass's constructor.
  core::Vector2 CellViewSize{0, 148};  // narrow cells stand side by side
  float HeadHeight = 0;                // room for widgets above the list

  void ReloadData();  // and scrolls to the start
  void SetupCell(CollectionView&, core::SceneObject& cell, int element) override;

 protected:
  void BuildList();
  void RefreshCells() { _scroller->ReloadData(); }  // keeps the scroll position
  // Builds what all cells have in common: by default, a text.
  virtual void BuildCell(ListSelectPopupViewCell& cell);
  virtual void Fill(ListSelectPopupViewCell& cell, int element) = 0;
  virtual void Select(int element) = 0;

 private:
  float _maxHeight = 0, _height = 0;  // of the panel, which grows with its list and never shrinks
  core::Ref<CollectionView> _scroller;
};

// Lets the player choose one of many.
//
//   struct RegionPopupView : ListSelectPopupView<LanguageInfo> {
//     void SetupCell(ListSelectPopupViewCell& cell, const LanguageInfo& language) override {
//       theme::CaptionOf(cell).SetText(language.DisplayName);
//     }
//   };
//   RegionPopupView& view = RegionPopupView::Create<RegionPopupView>("RegionPopupView", "region_title");
template <class T>
class ListSelectPopupView : public ListSelectPopupList {
 public:
  core::Event<const T&> Selected;
  std::vector<T> Elements;

  template <std::derived_from<ListSelectPopupView> View>
  static View& Create(std::string name, std::string_view titleKey, float height = 1600) {
    View& view = PopupView::Create<View>(std::move(name), titleKey, height);
    view.BuildList();
    return view;
  }

  void SetupElements(std::vector<T> elements) {
    Elements = std::move(elements);
    ReloadData();
  }

 protected:
  using ListSelectPopupList::SetupCell;
  virtual void SetupCell(ListSelectPopupViewCell& cell, const T& element) = 0;

 private:
  int GetNumberOfItems(CollectionView&) override { return static_cast<int>(Elements.size()); }
  void Fill(ListSelectPopupViewCell& cell, int element) override { SetupCell(cell, Elements.at(element)); }
  void Select(int element) override {
    const T selected = Elements.at(element);  // handlers may change the elements
    Selected.Raise(selected);
  }
};

ENUM(ActionOnElementSelected, int32_t, ClosePopup, Nothing)

template <class TView, class TElement>
class ListSelectPopupViewController : public PopupViewController<TView> {
 public:
  core::Event<const TElement&> ElementSelected;

  explicit ListSelectPopupViewController(
      TView& view, ActionOnElementSelected actionOnSelected = ActionOnElementSelected::ClosePopup)
      : PopupViewController<TView>(view), _actionOnSelected(actionOnSelected) {
    view.Selected.template Add<&ListSelectPopupViewController::OnSelected>(this);
  }

 protected:
  virtual std::vector<TElement> GetElements() = 0;  // called each time the popup is presented
  void Present() override {
    this->TView().SetupElements(GetElements());
    PopupViewController<TView>::Present();
  }

 private:
  void OnSelected(const TElement& element) {
    ElementSelected.Raise(element);
    if (_actionOnSelected == ActionOnElementSelected::ClosePopup) this->Close();
  }
  const ActionOnElementSelected _actionOnSelected;
};

}  // namespace ui
