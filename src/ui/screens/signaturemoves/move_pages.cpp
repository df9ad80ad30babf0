/*
 * Shows a move's descriptions and attribute tables as pages that slide sideways above a foot with
 * the paginator. Create builds the frame once; Setup then replaces all pages, with the
 * descriptions first and the tables after them, and tells the paginator their number. The
 * paginator's Moved event drives PaginateTo, which relies on _currentPage being the index of the
 * page in view.
 */
#include "ui/screens/signaturemoves/move_pages.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/paginator.h"

namespace ui {

static constexpr float kFoot = 48;  // holds a dot for each page

// Adds its three groups directly to the parent, which needs a layout of its own to stack them.
// Setup gives its page a Column for this.
void CreateMoveDescriptions(theme::Parent parent, const SignatureMoveDescriptions& descriptions) {
  const auto describe = [&](std::string_view headingKey, const LocalizedString& text) {
    RectTransform& group = RectTransform::Create("Description", &parent.transform);
    group.GetObject().Add<Column>(StackStyle{.stretch = true});
    CreateLocalizedText(group, headingKey, theme::Strong(theme::Tone::Player.dark, 34).At(Align::Left));
    Text& body = theme::CreateText(group, "", theme::Plain(theme::Ink, 34).At(Align::Left).Wrapped());
    Localizer::ApplyLocalization(&body, text);
  };
  describe("sm_screen_activation_title", descriptions.Activation);
  describe("sm_screen_effect_title", descriptions.Effect);
  describe("sm_screen_reset_title", descriptions.Reset);
}

SignatureMovePaginatorController& SignatureMovePaginatorController::Create(theme::Parent parent) {
  Image& frame = theme::CreatePanel(parent, Size, Surface(core::Color::White.WithAlpha(0.75f), 28));
  frame.GetObject().name = "Pages";
  auto& view = frame.GetObject().Add<SignatureMovePaginatorController>();
  view._pagesParent = &RectTransform::Create("Sheets", &frame.GetTransform());
  view._pagesParent->Fill(0, kFoot, 0, 0);
  // Cuts off pages at the edge of the sheet area, so that they don't show outside the frame while
  // they slide.
  view._pagesParent->GetObject().Add<RectMask>();
  Image& foot = theme::CreatePanel(frame, {}, Surface(theme::Tone::Player.Fill()).Round(0, 28));
  foot.takesTouches = false;
  foot.GetRect().SetAnchors({0, 0}, {1, 0});
  foot.GetRect().SetOffsets({0, 0}, {0, kFoot});
  view._paginator =
      &theme::Place(Paginator::Create(foot.GetTransform(), frame.GetObject()), {0, 0}, {400, 36});
  view._paginator->Moved.Add<&SignatureMovePaginatorController::PaginateTo>(&view);
  return view;
}

RectTransform& SignatureMovePaginatorController::AddPage() {
  RectTransform& page = RectTransform::Create("Page", _pagesParent.Get());
  page.Fill();
  // Only the first page starts visible. The check has to come before the page joins the list.
  page.GetObject().SetActive(_pages.empty());
  _pages.emplace_back(&page);
  return page;
}

void SignatureMovePaginatorController::Setup(const SignatureMoveDescriptions& descriptions,
                                             const SignatureMoveAttributes& attributes,
                                             bool isPercentageBased) {
  // A running slide holds references to the old pages, so it must stop before they are destroyed.
  // Emptying the list also makes AddPage show the new first page.
  core::Tween::KillAll(*this);
  for (const auto& page : std::exchange(_pages, {})) page->GetObject().Destroy();
  _currentPage = 0;

  RectTransform& words = AddPage();
  words.GetObject().Add<Column>(StackStyle{.spacing = 16, .padding = Padding::Sides(30, 8), .stretch = true});
  CreateMoveDescriptions(words, descriptions);

  std::vector<SignatureMoveTable> tables;
  for (const SignatureMoveAttributeData& attribute : attributes)
    tables.push_back(BuildTable(attribute, isPercentageBased));
  for (const auto& page : DivideIntoPages(std::move(tables))) {
    RectTransform& sheet = AddPage();
    sheet.GetObject().Add<Row>(StackStyle{.spacing = 20, .padding = Padding::Sides(30, 16)});
    for (const SignatureMoveTable& table : page) CreateMoveTable(sheet, table);
  }
  _paginator->Setup(static_cast<int>(_pages.size()), /*isCircular=*/true);
}

void SignatureMovePaginatorController::PaginateTo(int32_t page) {
  // Finishes a slide that is still running, so its old page is hidden and its new one in place
  // before the next slide begins.
  core::Tween::CompleteAll(*this);
  if (page == _currentPage) return;
  // A wrapped move turns the comparison round: with four pages, going on from 3 to 0 still slides
  // forward, and going back from 0 to 3 slides backward.
  const bool isForward = (page > _currentPage) != _paginator->LastMoveWrapped();
  const float way = _pagesParent->Size().x * (isForward ? 1.f : -1.f);
  RectTransform &before = *_pages.at(size_t(std::exchange(_currentPage, page))),
                &next = *_pages.at(size_t(page));
  const auto slide = [&before, &next, way](float progress) {
    // At a width of 800, a forward move takes the old page from 0 to -800 and the new one from 800
    // to 0.
    before.SetOffset({-way * progress, 0});
    next.SetOffset({way * (1 - progress), 0});
  };
  next.GetObject().SetActive(true);
  // Puts the new page outside the view at once; otherwise it could appear at its last offset until
  // the tween's first step.
  slide(0);
  _paginator->ToggleSwipePagination(false);
  core::Tween::Run(*this, 0.75f, slide).Eased(core::Ease::OutCubic).OnEnd([this, &before] {
    before.GetObject().SetActive(false);
    _paginator->ToggleSwipePagination(true);
  });
}

}  // namespace ui
