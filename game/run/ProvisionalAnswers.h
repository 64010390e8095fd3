// Provisional: answers for the screens without which a run can't go on, until the screen manager has them.
#pragma once

class GameplayManager;
class ScreenArgs;

// CountDown: time passes. Continue: the offer runs out. PauseMenu: a tap resumes. Summary: the run starts again after a
// moment, or on a tap.
void AnswerProvisionally(GameplayManager& run, const char* screenId, const ScreenArgs& args);
