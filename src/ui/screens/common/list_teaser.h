#pragma once

#include "assets/characters/look.h"
#include "ui/framework/client_services.h"
#include "ui/theme/widgets.h"

namespace ui {

class CharacterPicture;
class ScrollView;

// Returns any champion whose model is on this device.
std::optional<assets::Look> AnyChampion(const Services& services);

// A champion and a line of text, which fill the space that a short list leaves empty. Hidden if the space is
// too small.
class ListTeaserView : public core::Behaviour {
 public:
  static ListTeaserView& Create(theme::Parent parent);  // covers the list's place

  void Follow(const Services& services, const ScrollView& list, std::string_view textKey);

 protected:
  void Update() override;

 private:
  Services _services;
  core::Ref<const ScrollView> _list;
  core::Ref<RectTransform> _room;
  core::Ref<CharacterPicture> _champion;
  core::Ref<Text> _text;
  core::Ref<Image> _rays;
  bool _isSetUp = false;
};

}  // namespace ui
