#pragma once

#include "engine/render/gif.h"
#include "engine/ui/button.h"
#include "platform/pages/object_config.h"

namespace ui {
class Text;
}

namespace platform {

// How a program draws its pages.
struct PageLooks {
  std::map<std::string, ui::Font*> Fonts;  // by the families in pages; "default" is for all others
  float SortingOrder = 0;                  // their canvas' depth
  bool ShrinkLabels = true;                // texts too long for their objects; else they stick out
  bool HurriesTimers = true;               // those with a date say "0s" in their last second but one
  // Makes an object one that can be pressed.
  std::function<ui::Button&(core::SceneObject& object)> AddButton =
      [](core::SceneObject& object) -> ui::Button& { return object.Add<ui::Button>(); };
  // Draw elements that ask for it by the attribute "custom-renderer".
  using CustomRenderer = std::function<void(const CustomConfig&, ui::RectTransform&)>;
  std::map<std::string, CustomRenderer> CustomRenderers;
};

// Pictures by their location.
using PagePictures = std::map<std::string, std::vector<render::AnimationFrame>>;

// "1d 2h 5s".
std::string FormatTimer(std::chrono::seconds left);

// Puts a page's objects onto a canvas of its own.
class NativePopupRenderer {
 public:
  NativePopupRenderer(const PageLooks& looks, const PagePictures& pictures,
                      std::function<void(const std::string& link)> onClick)
      : _looks(looks), _pictures(pictures), _onClick(std::move(onClick)) {}

  // Returns the canvas, switched off. It covers the screen for touches, too. When the screen's size changes, the
  // page keeps its layout and is scaled.
  core::SceneObject& RenderPopup(const std::list<ObjectConfig>& objects, CssCanvas view);

  // Developers may have each object described, on itself and in writing over it.
  static inline bool DebugMode = false;

  std::chrono::seconds Countdown{0};  // of timers without a date; they begin when they show
  std::map<int32_t, core::Ref<ui::Button>> OfferButtons;  // by their numbers, from 1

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
