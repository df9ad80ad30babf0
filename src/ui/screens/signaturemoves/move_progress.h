#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/screen_view.h"
#include "ui/theme/widgets.h"

namespace metagame {
struct SignatureMoveConfig;
}

namespace ui {

// Everything about a champion's signature move on one page, whether or not the player owns the champion.
class SignatureMoveProgressView : public ScreenView {
 public:
  static SignatureMoveProgressView& Create(const Services& services,
                                           const metagame::SignatureMoveConfig& move);

 private:
  void BuildPortrait(const Services& services, const metagame::SignatureMoveConfig& move, bool isOwned);
  void BuildProgress(int32_t level, int32_t levels);
  void BuildAttributes(const metagame::SignatureMoveConfig& move, int32_t level);
  Image& AddRow(std::string name, std::string_view titleKey, std::string_view explanationKey);

  core::Ref<RectTransform> _page;
  core::Connection _loading;
};
using SignatureMoveProgressViewController = ScreenViewController<SignatureMoveProgressView>;

// The champion must have a move. Load its art first, with LoadSignatureMoveArt.
std::shared_ptr<SignatureMoveProgressViewController> CreateSignatureMoveProgressViewController(
    const Services& services, std::string_view characterId);

}  // namespace ui
