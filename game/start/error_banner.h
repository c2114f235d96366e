#pragma once

// Makes every error that nobody caught known to developers: printed everywhere; on Android sent to the log
// service, and on a build for developers shown on screen until it is touched.
void showErrors();
