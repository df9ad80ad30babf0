#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/enumeration.h"

namespace ui {
class Text;
}

namespace devtools {

// The texts that developers can show over a match, in any combination.
ENUM(EnabledTextFlags, int32_t, None = 0, AdjustedScore = 1, RemoteConfigText = 2, SwipeText = 4,
     SignatureMove = 8, CharacterSkill = 16, BossStats = 32, All = 63)

constexpr EnabledTextFlags& operator|=(EnabledTextFlags& a, EnabledTextFlags b) {
  return a = EnabledTextFlags(int32_t(a) | int32_t(b));
}

class DebugHUDView : public core::Behaviour {
 public:
  static DebugHUDView& Create(core::Transform& screen);
  void Show(const std::string& text);

  // Applies to all matches. A match that begins while nothing is chosen has no such view, unless the
  // configuration's ShowErrorDebugger is on.
  static inline EnabledTextFlags EnabledText = EnabledTextFlags::None;
  static bool Shows(EnabledTextFlags section) { return (int32_t(EnabledText) & int32_t(section)) != 0; }

 private:
  core::Ref<ui::Text> _textDebug;
};

}  // namespace devtools
