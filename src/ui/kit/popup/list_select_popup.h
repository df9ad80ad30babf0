#pragma once

#include "engine/core/enumeration.h"
#include "engine/ui/recycling_list.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/popup/popup.h"

namespace ui {

// One element of such a popup's list. Others are shown in it later.
class ListSelectPopupSlot : public AnimatedButton {
 public:
  CLONEABLE(ListSelectPopupSlot)
  core::Event<int> Chosen;  // the element's index
  int ElementIndex = 0;

 protected:
  void Awake() override { Clicked.Add<&ListSelectPopupSlot::Choose>(this); }

 private:
  void Choose() { Chosen.Raise(ElementIndex); }
};

// The list, whatever it is made of.
class ListSelectPopupBase : public PopupView, public ListDelegate {
 public:
  float CellViewHeight = 148;
  int SlotsPerRow = 1;

  void ReloadData();  // and goes to its start

  int GetNumberOfCells(RecyclingList&) override;
  float GetCellViewSize(RecyclingList&, int) override { return CellViewHeight; }
  ListCell* GetCellView(RecyclingList& list, int row, int) override;

 protected:
  void BuildList();
  virtual int Count() const = 0;
  virtual void Select(int element) = 0;
  // What all slots have in common. By default there is room for a text.
  virtual void BuildSlot(ListSelectPopupSlot& slot);
  virtual void Fill(ListSelectPopupSlot& slot, int element) = 0;

 private:
  float _most = 0, _height = 0;  // of the panel, which is no higher than its longest list
  core::Ref<RecyclingList> _scroller;
  core::Ref<ListCell> _original;
};

// Lets the player choose one of many.
//
//   struct RegionPopupView : ListSelectPopupView<LanguageInfo> {
//     void SetupCell(ListSelectPopupSlot& slot, const LanguageInfo& language) override {
//       theme::CaptionOf(slot).SetText(language.DisplayName);
//     }
//   };
//   RegionPopupView& view = RegionPopupView::Create<RegionPopupView>("RegionPopupView", "region_title");
template <class T>
class ListSelectPopupView : public ListSelectPopupBase {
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
  virtual void SetupCell(ListSelectPopupSlot& slot, const T& element) = 0;

 private:
  int Count() const override { return static_cast<int>(Elements.size()); }
  void Fill(ListSelectPopupSlot& slot, int element) override { SetupCell(slot, Elements.at(element)); }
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
  virtual std::vector<TElement> GetElements() = 0;  // each time that it is presented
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
