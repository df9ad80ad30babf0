#pragma once

#include "ui/screens/signaturemoves/move_tables.h"
#include "ui/screens/signaturemoves/move_texts.h"

namespace ui {

class Paginator;

// Below each other, with headings.
void CreateMoveDescriptions(theme::Parent parent, const SignatureMoveDescriptions& descriptions);

// When a move begins, what it does and how it ends; on the pages after that, its numbers.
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
