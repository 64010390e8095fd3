// One frame of everything, always in the same order.
#pragma once

void RunFrame(double seconds);                            // the real time since the last one
void QuitGame();                                          // the main loop ends after this frame
bool Quitting();
