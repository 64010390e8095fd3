#pragma once
void PlayVoices();                                        // after each frame
