// One frame of everything, always in the same order.
#pragma once

void RunFrame(double seconds, bool draw = true);          // the real time since the last one; draw: somebody looks at it
void QuitGame();                                          // the main loop ends after this frame
bool Quitting();
