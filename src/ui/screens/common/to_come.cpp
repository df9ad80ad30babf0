#include "ui/screens/common/to_come.h"

#include "engine/core/log.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/basic_view_controller_factory.h"

namespace ui {

void ToCome(std::string_view function) {
  logging::Warning("There is no {screen} yet", {function});
  BasicViewControllerFactory().CreateUIShortLivedMessage()->Setup(Localizer::Localize("feature_to_come").Text,
                                                                  {});
}

}  // namespace ui
