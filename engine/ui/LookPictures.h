#pragma once

namespace engine::look {

/// Draws the pictures of the house look into the fresh atlas, always in the same order.
void AddPictures();
void ReleasePictures();

}  // namespace engine::look
