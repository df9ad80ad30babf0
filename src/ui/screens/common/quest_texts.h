#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"

namespace metagame {
struct Quest;
}

namespace ui {

// What players read of a quest: "Forehand ace", "Score 15 points with your forehand".
LocalizedString QuestName(const metagame::Quest& quest, const Services& services);
LocalizedString QuestShortDescription(const metagame::Quest& quest, const Services& services);

}  // namespace ui
