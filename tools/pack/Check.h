// Loads what was packed as the game would, so that whatever dangles says so: unknown components and fields, objects and
// assets that are named but missing, damaged pictures, scripts that do not compile.
#pragma once

#include <string>
#include <vector>

/// The number of problems in each of these bundles; every one is printed with its file and, where it has one, its line.
std::vector<int> CheckBundles(const std::string& contentFolder, const std::vector<std::string>& bundles);

/// Changes with every described class: what fitted before may not fit any more.
std::string ClassFingerprint();
