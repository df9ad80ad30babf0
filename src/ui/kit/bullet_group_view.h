#pragma once

#include "engine/ui/image.h"

namespace ui {

// A row of dots, one for each page. The current page's dot is larger.
class BulletGroupView : public core::Behaviour {
 public:
  static BulletGroupView& Create(core::Transform& parent, std::string name = "BulletGroupView");

  void SetPagesNumber(int pages);  // selects the first page
  void SetSelected(int index);
  int PagesNumber() const { return static_cast<int>(_bullets.size()); }
  int Selected() const { return _selectedPage; }

 private:
  void ShowBullet(int index);

  std::vector<core::Ref<Image>> _bullets;
  int _selectedPage = 0;
};

}  // namespace ui
