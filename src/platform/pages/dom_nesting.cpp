#include "platform/pages/dom_parser.h"

// What layout needs of a page's boxes: inline ones hold no blocks, and no block has both kinds in it.
namespace platform {

// A line break is a block without height, or with that of a line where nothing stands before it.
void DomParser::CorrectLineBreaks(CssBox& box) {
  bool isAtStart = true;
  for (const auto& child : box._boxes) {
    if (child->IsTag("br")) {
      child->Display = "block";
      if (isAtStart) child->Height = ".95em";
      isAtStart = true;
      continue;
    }
    CorrectLineBreaks(*child);
    isAtStart = child->IsBlock();
  }
}

bool DomParser::HoldsBlock(const CssBox& box) {
  return std::ranges::any_of(box._boxes, [](const auto& child) {
    return child->Display != "none" && (!child->IsInline() || HoldsBlock(*child));
  });
}

// <i>a<p>b</p>c</i> becomes <i>a</i><p>b</p><i>c</i>. A link stays around all that it holds.
void DomParser::LiftBlocksOut(CssBox& box) {
  CssBox::List boxes = std::exchange(box._boxes, {});
  const auto add = [&](std::unique_ptr<CssBox> child) { CssBox::Append(std::move(child), box); };
  for (auto& child : boxes) {
    LiftBlocksOut(*child);
    const bool isDivided = child->IsInline() && HoldsBlock(*child);
    if (isDivided && child->IsTag("a")) child->Display = "block";
    if (!isDivided || child->IsTag("a")) {
      add(std::move(child));
      continue;
    }
    std::unique_ptr<CssBox> part;
    for (auto& inside : std::exchange(child->_boxes, {})) {
      if (!inside->IsInline() && inside->Display != "none") {
        if (part) add(std::exchange(part, nullptr));
        add(std::move(inside));
        continue;
      }
      if (!part) part = child->CreateTwin();
      CssBox::Append(std::move(inside), *part);
    }
    if (part) add(std::move(part));
  }
}

CssBox& DomParser::AppendBlock(CssBox& box) const {
  CssBox& block = CssBox::Append(CssBox::CreateBlock(), box);
  block.InheritStyle(box);
  block.Resolve(box, _values);
  return block;
}

void DomParser::PutInlinesIntoBlocks(CssBox& box) const {
  const auto isInline = [](const auto& child) { return child->IsInline() || child->Display == "none"; };
  const bool hasBlock = !std::ranges::all_of(box._boxes, isInline);
  if (hasBlock) {
    CssBox::List boxes = std::exchange(box._boxes, {});
    CssBox* block = nullptr;  // for those that stand side by side
    for (auto& child : boxes) {
      if (child->IsTag("img") && child->IsBlock()) {
        child->Display = "inline";
        CssBox::Append(std::move(child), AppendBlock(box));
        block = nullptr;
      } else if (!isInline(child)) {
        block = nullptr;
        CssBox::Append(std::move(child), box);
      } else {
        if (!block) block = &AppendBlock(box);
        CssBox::Append(std::move(child), *block);
      }
    }
  }
  for (const auto& child : box._boxes) PutInlinesIntoBlocks(*child);
}

void DomParser::CorrectNesting(CssBox& root) const {
  CorrectLineBreaks(root);
  LiftBlocksOut(root);
  PutInlinesIntoBlocks(root);
}

}  // namespace platform
