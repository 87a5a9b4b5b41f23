#pragma once
// The end of a journey's run: the game is closed, sends what it still has, and all the device's records are
// compared with the stored ones (backend/agreement.h).

// Throws JourneyFailed for a difference, naming record, path and both values, and for a refused last write.
void QuitAndCompareRecords();
// The comparison alone, in a game that goes on. It takes a frame.
void CompareRecords();
