#pragma once
// Phones up to Android 9 let a game store files only after their owner agreed. Nobody has to be
// asked here; the switch "storage" makes a run that poses as a phone pose as an old one:
//
//     service storage ask        the owner agrees when asked
//     service storage refused    the owner says no for good, and changes it in the settings

#include <string>

enum class StoragePermission { Granted, MayAsk, Refused };
StoragePermission GetStoragePermission();
void AskForStorage();   // shows the system's own question
void OpenAppSettings(); // shows the system's page about this game

// As the system describes itself: "Android OS 9 / API-28".
std::string OperatingSystem();
