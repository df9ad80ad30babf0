#pragma once

#include "ui/framework/view.h"

namespace ui {
class Image;
}

namespace presentation {

// A sign that breathes while the server doesn't answer.
class BadConnectionPopupView : public ui::RegularView {
 public:
  static BadConnectionPopupView& Create(core::Transform& screen);

 protected:
  void Start() override;

 private:
  core::Ref<ui::Image> _imgBadConnection;
};

}  // namespace presentation
