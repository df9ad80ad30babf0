#include "ui/screens/ranking/league_transition.h"

#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "ui/kit/loading_circle.h"
#include "ui/theme/widgets.h"

namespace ui {

LeagueTransitionView& LeagueTransitionView::Create() {
  auto& view = ui::Canvas::Create("LeagueTransitionView").GetObject().Add<LeagueTransitionView>();
  theme::CreateBackground(view);
  view._loading = &LoadingCircle::Create(view.GetTransform());
  return view;
}

void LeagueTransitionView::SetLoading(bool loading) { _loading->GetObject().SetActive(loading); }

}  // namespace ui
