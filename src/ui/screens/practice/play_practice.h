#pragma once

#include "engine/core/task.h"
#include "ui/screens/practice/practice.h"

namespace ui {

class ViewController;

// Called from a screen's button. Loads the court, leaves the hub, and ends once the player is back.
core::Task<> PlayPractice(core::Ref<ViewController> screen, Services services, PracticeType type);

}  // namespace ui
