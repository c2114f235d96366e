// A sprite in grey; the weights say how much each colour counts.
uniform float grayR;
uniform float grayG;
uniform float grayB;

void main() {
    vec4 pixel = texture2D(picture, spot) * color;
    float gray = min(dot(pixel.rgb, vec3(grayR, grayG, grayB)), pixel.a);
    gl_FragColor = vec4(vec3(gray), pixel.a);
}
