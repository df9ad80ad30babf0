#include "presentation/hud/messages/referee_message_view.h"

#include "engine/ui/rect_transform.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/messages/referee_message_vfx.h"
#include "ui/kit/localization/localizer.h"

namespace presentation {

RefereeMessageView& GameplayAssetsFactory::CreateRefereeMessageView() const {
  ui::RectTransform& screen = ui::RectTransform::Create("RefereeMessageView", nullptr);
  screen.Fill();
  auto& view = screen.GetObject().Add<RefereeMessageView>();
  view._refereeMessageVfx = &RefereeMessageVFX::Create(screen);
  return view;
}

void RefereeMessageView::Call(std::string_view key) {
  _refereeMessageVfx->ShowMessageAnimated(ui::Localizer::Localize(key));
}

}  // namespace presentation
