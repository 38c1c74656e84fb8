// Draws a view, car or scene alone, so that whoever authored it can look at it.
#pragma once

#include <string>

/// `asset` is "BUNDLE/NAME" of a template or the name of a scene. Views fill the screen; of everything else the whole is
/// seen from a little above, or through the scene's own camera. False, with a log line, when there is no such asset.
bool DrawAssetPicture(const std::string& asset, const std::string& file);
