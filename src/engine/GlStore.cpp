/*
 * Keeps the driver's side of textures and of the screen: it creates and refreshes what a Texture
 * describes, and makes framebuffers for those that are drawn into. A texture's handle tells
 * whether it exists here, and held_ keeps the framebuffer and depth buffer that belong to it. Work
 * happens on demand, when a texture is bound, drawn into, copied to or read. Several methods
 * change the current framebuffer, so DrawInto has to be called again before drawing goes on.
 */
#include "engine/GlStore.h"

#include <epoxy/gl.h>

#include <algorithm>

#include "engine/Quality.h"
#include "engine/Screen.h"

namespace engine {

GlStore::GlStore() {
  // Stands in where there is no texture: multiplying by white leaves a colour as it is.
  uint32_t white = 0xffffffff;
  glGenTextures(1, &white_);
  glBindTexture(GL_TEXTURE_2D, white_);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &white);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
}

GlStore::~GlStore() {
  for (auto& [texture, held] : held_) {
    // Has to come before the handle is cleared, because the pixels are read through it. Read adds
    // nothing to held_ during this loop, since each texture in it has a handle.
    if (texture->isLeftToDriver) texture->SetPixels(Read(*texture));  // another driver will ask for them
    texture->handle = 0;
  }
}

// Relies on Upload to leave the texture bound even if nothing has changed.
void GlStore::Bind(Texture* texture) {
  if (texture)
    Upload(*texture);
  else
    glBindTexture(GL_TEXTURE_2D, white_);
}

void GlStore::Upload(Texture& texture) {
  Texture::Dirty dirty = texture.TakeDirty();
  bool isNew = texture.handle == 0;
  if (isNew) {
    glGenTextures(1, &texture.handle);
    held_[&texture] = {};
  }
  glBindTexture(GL_TEXTURE_2D, texture.handle);
  const std::vector<Texture::Change> changes = texture.TakeChanges();
  for (const Texture::Change& part : changes)
    glTexSubImage2D(GL_TEXTURE_2D, 0, part.x, part.y, part.width, part.height, GL_RGBA, GL_UNSIGNED_BYTE,
                    part.pixels.data());
  // Nothing new to send, so the smaller pictures need no rebuilding either.
  if (!isNew && dirty.to <= dirty.from && changes.empty()) return;
  int width = texture.Width(), height = texture.Height();
  if (isNew) {
    // A target gets storage without contents, as drawing will fill it.
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 texture.IsTarget() ? nullptr : texture.Pixels().data());
    GLint edge = texture.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE, smooth = texture.smooth ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, texture.mipmaps ? GL_LINEAR_MIPMAP_LINEAR : smooth);
  } else if (dirty.to > dirty.from) {
    // Sends whole rows only. With a width of 256 and rows 10 to 12 dirty, it starts at pixel 2560
    // and sends two rows.
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, dirty.from, width, dirty.to - dirty.from, GL_RGBA, GL_UNSIGNED_BYTE,
                    texture.Pixels().data() + static_cast<size_t>(dirty.from) * static_cast<size_t>(width));
  }
  // The smaller pictures are made from the full one and would otherwise still show its old
  // contents.
  if (texture.mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
  if (texture.isLeftToDriver) texture.DropPixels();
}

// Framebuffer and depth buffer go with the texture. Either may still be 0, which the delete calls
// ignore.
void GlStore::Forget(Texture& texture) {
  glDeleteTextures(1, &texture.handle);
  texture.handle = 0;
  auto found = held_.find(&texture);
  if (found == held_.end()) return;
  glDeleteFramebuffers(1, &found->second.frame);
  glDeleteRenderbuffers(1, &found->second.depth);
  held_.erase(found);
}

void GlStore::DrawInto(Texture* texture) {
  if (!texture) {
    PrepareScreen();
    // Needed each time, because PrepareScreen may return early or leave another framebuffer bound.
    glBindFramebuffer(GL_FRAMEBUFFER, screen_.frame);
    return;
  }
  Held& held = BindFrame(*texture);
  // Depth is made at the first drawing, so textures that are only copied into do without it.
  if (held.depth) return;
  glGenRenderbuffers(1, &held.depth);
  glBindRenderbuffer(GL_RENDERBUFFER, held.depth);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, texture->Width(), texture->Height());
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, held.depth);
}

GlStore::Held& GlStore::BindFrame(Texture& texture) {
  if (!texture.handle) Upload(texture);
  Held& held = held_[&texture];
  const bool isNew = !held.frame;
  if (isNew) glGenFramebuffers(1, &held.frame);
  glBindFramebuffer(GL_FRAMEBUFFER, held.frame);
  if (isNew) glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.handle, 0);
  return held;
}

// Copies without scaling, from the lower left corner and in the size of the target. If the screen
// has never been prepared, the target gets no picture.
void GlStore::Copy(Texture* from, Texture& to) {
  const GLuint into = BindFrame(to).frame;
  if (from)
    DrawInto(from);
  else if (!ReadScreen())
    return;
  // Must follow DrawInto and ReadScreen, since both can change where drawing goes.
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, into);
  glBlitFramebuffer(0, 0, to.Width(), to.Height(), 0, 0, to.Width(), to.Height(), GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

// The screen is drawn into buffers of its own size, with several samples a pixel. Present copies them to the window.
void GlStore::PrepareScreen() {
  const int wanted = std::min(Screen::samples, Quality::Now().samples);
  if (screen_.width == Screen::width && screen_.height == Screen::height && screen_.samples == wanted) return;
  glDeleteFramebuffers(1, &screen_.frame);
  glDeleteFramebuffers(1, &screen_.resolved);
  glDeleteRenderbuffers(1, &screen_.color);
  glDeleteRenderbuffers(1, &screen_.depth);
  glDeleteRenderbuffers(1, &screen_.picture);
  // Also resets the names just deleted to 0, so that none is used or deleted again.
  screen_ = {Screen::width, Screen::height, wanted};
  auto attach = [&](GLuint& buffer, GLenum format, GLenum place, int samples) {
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, screen_.width, screen_.height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
  };
  // One sample means ordinary storage, which is asked for with 0.
  int samples = screen_.samples > 1 ? screen_.samples : 0;
  glGenFramebuffers(1, &screen_.frame);
  glBindFramebuffer(GL_FRAMEBUFFER, screen_.frame);
  attach(screen_.color, GL_RGBA8, GL_COLOR_ATTACHMENT0, samples);
  attach(screen_.depth, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT, samples);
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  // With single samples ReadScreen reads the frame directly and needs no second buffer.
  if (samples == 0) return;
  glGenFramebuffers(1, &screen_.resolved);
  glBindFramebuffer(GL_FRAMEBUFFER, screen_.resolved);
  attach(screen_.picture, GL_RGBA8, GL_COLOR_ATTACHMENT0, 0);
}

// Leaves a readable framebuffer bound for reading. Several samples a pixel are first merged into
// resolved, which has the same size and format as the merge demands.
bool GlStore::ReadScreen() {
  if (!screen_.width) return false;
  glBindFramebuffer(GL_READ_FRAMEBUFFER, screen_.frame);
  if (screen_.samples <= 1) return true;
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, screen_.resolved);
  glBlitFramebuffer(0, 0, screen_.width, screen_.height, 0, 0, screen_.width, screen_.height, GL_COLOR_BUFFER_BIT,
                    GL_NEAREST);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, screen_.resolved);
  return true;
}

std::vector<uint32_t> GlStore::Read(Texture& texture) {
  Upload(texture);  // its last changes
  std::vector<uint32_t> pixels(static_cast<size_t>(texture.Width()) * static_cast<size_t>(texture.Height()));
  GLuint frame = 0;
  glGenFramebuffers(1, &frame);
  glBindFramebuffer(GL_FRAMEBUFFER, frame);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.handle, 0);
  glReadPixels(0, 0, texture.Width(), texture.Height(), GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  // Deleting the bound framebuffer makes the default one current again.
  glDeleteFramebuffers(1, &frame);
  return pixels;
}

}  // namespace engine
