#pragma once

#include "engine/core/behaviour.h"

namespace animation {
class EndCallbackBehaviour;
}
namespace assets {
struct Look;
}

namespace presentation {

class CharacterCustomization;

// A character in the menus: it stands with what it has in its free hand or on its hips, and waves when asked
// to.
class CharacterMenuVisual : public core::Behaviour {
 public:
  static CharacterMenuVisual& Create(const assets::Look& look, core::Transform* parent = nullptr);

  CharacterCustomization& Customization() const { return *_customization; }
  void TriggerTaunt(std::function<void()> ended = nullptr);

 private:
  void InstantiateProps(const assets::Look& look);
  core::Ref<CharacterCustomization> _customization;
  std::shared_ptr<animation::EndCallbackBehaviour> _tauntEnd;
};

}  // namespace presentation
