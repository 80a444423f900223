/*
 * Gives every caller the same ImageApp, which is built at the first call and stays owned here.
 */
#include "platform/image/ImageApp.h"

extern "C" [[gnu::visibility("default")]] IKxImageApp* GetKxImageAppDLL()
{
    static ImageApp s_app;
    return &s_app;
}
