#pragma once

#include "metagame/model/clubs/club.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

// A club in one line: its badge and name, how many are in it, and its trophies.
class ClubInfoBarView : public core::Behaviour {
 public:
  static constexpr float Height = 168;
  static ClubInfoBarView& Create(theme::Parent parent);  // as wide as a layout makes it

  // `league` stands below the trophies, unless it is empty.
  void Setup(const metagame::ClubSummary& club, int32_t memberCapacity, const LocalizedString& league = {});
  void UpdateCount(int32_t requests);  // the number of players who want to join

 private:
  core::Ref<Image> _badge, _trophies, _requests;
  core::Ref<Text> _name, _members, _league;
};

}  // namespace ui
