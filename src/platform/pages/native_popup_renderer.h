#pragma once

#include "engine/render/gif.h"
#include "engine/ui/button.h"
#include "platform/pages/object_config.h"

namespace ui {
class Text;
}

namespace platform {

// "1d 2h 5s".
std::string FormatTimer(std::chrono::seconds left);

// How a program draws its pages.
struct PageLooks {
  std::map<std::string, ui::Font*> Fonts;  // by the families in pages; "default" is for all others
  float SortingOrder = 0;                  // of the pages' canvas
  bool ShrinkLabels = true;                // shrinks texts that are too long for their objects
  bool HurriesTimers = true;               // timers with an end date show a second less than is left
  std::function<std::string(std::chrono::seconds left)> WriteTimer = FormatTimer;
  // Makes an object a button.
  std::function<ui::Button&(core::SceneObject& object)> AddButton =
      [](core::SceneObject& object) -> ui::Button& { return object.Add<ui::Button>(); };
  // Functions that draw elements. An element names its function in the attribute "custom-renderer".
  using CustomRenderer = std::function<void(const CustomConfig&, ui::RectTransform&)>;
  std::map<std::string, CustomRenderer> CustomRenderers;
};

// Pictures by their location.
using PagePictures = std::map<std::string, std::vector<render::AnimationFrame>>;

// Creates a canvas for a page, with the page's objects on it.
class NativePopupRenderer {
 public:
  NativePopupRenderer(const PageLooks& looks, const PagePictures& pictures,
                      std::function<void(const std::string& link)> onClick)
      : _looks(looks), _pictures(pictures), _onClick(std::move(onClick)) {}

  // Returns the canvas, still inactive. It also catches touches beside the page. When the screen's size
  // changes, the page keeps its layout and is scaled.
  core::SceneObject& RenderPopup(const std::list<ObjectConfig>& objects, CssCanvas view);

  // For developers: describes each object, in a component and in a text over it.
  static inline bool DebugMode = false;

  std::chrono::seconds Countdown{0};  // for timers without an end date; begins when they first show
  std::map<int32_t, core::Ref<ui::Button>> OfferButtons;  // by offer number, from 1

 private:
  void RenderObject(ui::RectTransform& parent, const ObjectConfig& object);
  void AddButton(core::SceneObject& object, const ButtonConfig& button);
  static void Describe(ui::RectTransform& drawn, const ObjectConfig& object);
  void AddLabel(ui::RectTransform& parent, const LabelConfig& label) const;
  ui::Text& AddText(ui::RectTransform& parent, const LabelConfig& label, core::Color color) const;

  const PageLooks& _looks;
  const PagePictures& _pictures;
  const std::function<void(const std::string& link)> _onClick;
};

}  // namespace platform
