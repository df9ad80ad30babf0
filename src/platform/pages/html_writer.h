#pragma once

#include "platform/pages/css_data.h"
#include "platform/pages/css_layout.h"

// Turns pages into text again.
namespace platform {

// Returns what is selected, with a line for each block.
std::string GetSelectedPlainText(const CssBox& root);

// Where the generated mark-up has its styles: nowhere, in each element, or all of them in the header.
enum class HtmlGenerationStyle : int32_t { None, Inline, InHeader };
std::string GenerateHtml(const CssBox& root, HtmlGenerationStyle styleGen, const CssData& styles,
                         bool onlySelected = false);

std::string GenerateBoxTree(const CssBox& root);  // for developers: how elements have become boxes

}  // namespace platform
