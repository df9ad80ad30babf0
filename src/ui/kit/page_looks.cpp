#include "ui/kit/page_looks.h"

#include "ui/kit/animated_button.h"

namespace ui {

platform::PageLooks GamePageLooks() {
  platform::PageLooks looks;
  looks.Fonts = {{"lato black", &Font::Black()}, {"default", &Font::Bold()}};
  looks.SortingOrder = 32767;  // over everything
  looks.AddButton = [](core::SceneObject& object) -> Button& { return object.Add<AnimatedButton>(); };
  return looks;
}

}  // namespace ui
