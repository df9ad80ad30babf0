/*
 * Picks the label of a tour: a localized text of its own for the Grand Tour, otherwise one made
 * from the tour's number.
 */
#include "assets/factories/tour_label.h"

#include "metagame/model/matches/metagame_tour_configs.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"

namespace assets {

ui::LocalizedString GetTourLabel(const metagame::TourConfig& tour) {
  return tour.IsGrandTour() ? ui::Localizer::Localize("grand_tour")
                            : ui::MetagameUtil::GetTourLabel(tour.TourNumber);
}

}  // namespace assets
