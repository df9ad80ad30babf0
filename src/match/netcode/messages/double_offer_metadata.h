#pragma once

namespace match {

// Kept as JSON with a purchase pack that is offered at a match's end.
struct DoubleOfferMetadata {
  std::string TourId;
};

}  // namespace match
