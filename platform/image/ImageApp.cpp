/*
 * Creates pictures with new and deletes them when they come back through the pool; fonts come from
 * the single FontManager.
 */
#include "platform/image/ImageApp.h"

#include "platform/image/FontManager.h"
#include "platform/image/Image.h"

#include <new>

void ImagePool::Release(IKxImage* pImage)
{
    delete pImage;
}

void ImageApp::Initialize(bool) {}

void ImageApp::Uninitialize(bool)
{
    FontManager::Get().Reset();
}

IKxImage* ImageApp::CreateImage()
{
    return new (std::nothrow) Image;
}

IKxFontManager* ImageApp::GetFontManager()
{
    return &FontManager::Get();
}
