#pragma once

#include "ui/screens/signaturemoves/move_tables.h"
#include "ui/screens/signaturemoves/move_texts.h"

namespace ui {

class Paginator;

// Creates the descriptions below each other, with headings.
void CreateMoveDescriptions(theme::Parent parent, const SignatureMoveDescriptions& descriptions);

// Pages about a signature move. The first one says when the move begins, what it does and how it ends; the
// others show its attributes.
class SignatureMovePaginatorController : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{847, 500};
  static SignatureMovePaginatorController& Create(theme::Parent parent);

  void Setup(const SignatureMoveDescriptions& descriptions, const SignatureMoveAttributes& attributes,
             bool isPercentageBased);

 private:
  RectTransform& AddPage();
  void PaginateTo(int32_t page);

  core::Ref<RectTransform> _pagesParent;
  core::Ref<Paginator> _paginator;
  std::vector<core::Ref<RectTransform>> _pages;
  int32_t _currentPage = 0;
};

}  // namespace ui
